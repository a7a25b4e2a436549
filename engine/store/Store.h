#pragma once
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

/// The preference store: values by key that outlive the program. One key holds one value, of the kind last set.
/// Changes are kept at the next save, all of them or, when the program dies before, none
namespace Store
{
	constexpr double cPatience = 0.25;									///< Seconds to wait for a file that another program uses. Too long for a frame in play

	/// Returns false while another copy of the game or another program uses the file: try again, since until then nothing
	/// can be read or saved. A damaged file is kept under another name, and a new one begun with all undamaged values. ""
	/// keeps everything in memory. If that is because there is no folder, inWhyNone tells why, and each Save fails
	bool			Open(const std::string &inFile, const std::string &inWhyNone = { });
	void			Close();											///< Doesn't save
	const std::string &GetProblem();								///< Why the last Open or Save has failed, in words for the player; empty when it has worked
	bool			HasLostValues();									///< The file was damaged, perhaps in an earlier run, and what it lacks isn't restored
	void			ForgetLoss();										///< They are restored: say so before the save that keeps them

	/// Returns the default when the key is missing or holds another kind of value
	std::string		GetText(std::string_view inKey, std::string_view inDefault = { });
	int32_t			GetInt(std::string_view inKey, int32_t inDefault = 0);
	float			GetFloat(std::string_view inKey, float inDefault = 0);
	void			SetText(std::string_view inKey, std::string_view inValue);
	void			SetInt(std::string_view inKey, int32_t inValue);
	void			SetFloat(std::string_view inKey, float inValue);
	bool			Has(std::string_view inKey);
	std::vector<std::string> GetKeys();
	void			Delete(std::string_view inKey);
	void			Rename(std::string_view inKey, std::string_view inNewKey);	///< Replaces what the new key held
	void			DeleteAll();

	// ---- Saving at once. Both wait for the disk, so no frame may call them: only the start of the game, and its end
	bool			Save(double inPatience = cPatience);				///< Returns true once the values are on the disk
	/// Brings what the last Save could not, and nothing newer, so it may be called at any moment. It also notices a file that was deleted
	/// or exchanged since. Returns true when everything is there
	bool			SaveAgain(double inPatience = 0);

	// ---- Saving on another thread, while frames go on. inThen is called on the main thread when that has worked or failed
	void			BeginSave(std::function<void ()> inThen);
	void			BeginSaveAgain(std::function<void ()> inThen);
	bool			IsSaved();											///< All that was saved is on the disk
	/// True once after the file had to be made anew or was exchanged: what lay beside it may be gone, too
	bool			TakeMove();
}
