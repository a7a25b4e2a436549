#pragma once
#include <cstdint>
#include <string>
#include <string_view>

/// The preference store: values by key that outlive the program. One key holds one value, of the kind last set.
/// Changes are kept at the next Save, all of them or, when the program dies before, none
namespace Store
{
	constexpr double cPatience = 0.25;									///< Seconds to wait for a file that another program holds

	/// False while another copy of the game or another program holds the file: try again, since until then nothing can be read or saved.
	/// A damaged file is kept aside, and a new one begun with all values that are whole.
	/// "" keeps everything in memory. If that is for want of a folder, inWhyNone tells it, and each Save fails
	bool			Open(const std::string &inFile, const std::string &inWhyNone = { });
	void			Close();											///< Without saving
	const std::string &GetProblem();									///< Why the last Open or Save has failed, in words for the player; else empty
	bool			HasLostValues();									///< The file was damaged, and not all of it could be read

	std::string		GetText(std::string_view inKey, std::string_view inDefault = { });	///< The default also when another kind is stored
	int32_t			GetInt(std::string_view inKey, int32_t inDefault = 0);
	float			GetFloat(std::string_view inKey, float inDefault = 0);
	void			SetText(std::string_view inKey, std::string_view inValue);
	void			SetInt(std::string_view inKey, int32_t inValue);
	void			SetFloat(std::string_view inKey, float inValue);
	bool			Has(std::string_view inKey);
	void			Delete(std::string_view inKey);
	void			DeleteAll();
	bool			Save(double inPatience = cPatience);				///< True once it is on the disk
}
