#pragma once
#include <string>
#include <string_view>

/// Saved values as marked, enciphered text (AES-256, its key from a pass phrase and the build's salt) and back
class StringCipher
{
public:
	static constexpr std::string_view CRYPTED_PHRASE = "###CRYPTED###";

	static std::string	Encode(std::string_view inPlainText, std::string_view inPassPhrase);	///< The plain text itself when it can't be enciphered, as an empty one
	static std::string	Decode(std::string_view inText, std::string_view inPassPhrase);			///< The text itself when it isn't marked or can't be deciphered

	static std::string	EncryptStringAES(std::string_view inPlainText, std::string_view inSharedSecret);	///< Both throw what is wrong
	static std::string	DecryptStringAES(std::string_view inCipherText, std::string_view inSharedSecret);
};
