#pragma once
#include <cstdint>
#include <string>
#include <string_view>

/// The preference store: values by key that outlive the program. One key holds one value, of the kind last set.
/// Changes are kept at the next Save, all of them or, when the program dies before, none
namespace Store
{
	void			Open(const std::string &inFile);					///< A damaged file is kept aside and a new one begun, with an error in the log. "" keeps everything in memory
	void			Close();											///< Without saving

	std::string		GetText(std::string_view inKey, std::string_view inDefault = { });	///< The default also when another kind is stored
	int32_t			GetInt(std::string_view inKey, int32_t inDefault = 0);
	float			GetFloat(std::string_view inKey, float inDefault = 0);
	void			SetText(std::string_view inKey, std::string_view inValue);
	void			SetInt(std::string_view inKey, int32_t inValue);
	void			SetFloat(std::string_view inKey, float inValue);
	bool			Has(std::string_view inKey);
	void			Delete(std::string_view inKey);
	void			DeleteAll();
	bool			Save();												///< True once it is on the disk
}
