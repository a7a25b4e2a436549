#include "game/core/saves/StringCipher.h"
#include "engine/core/Log.h"
#include <array>
#include <cstring>
#include <memory>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <stdexcept>
#include <vector>

using Key = std::array<uint8_t, 32>;
using Bytes = std::vector<uint8_t>;
using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;

static constexpr int cVectorSize = 16, cRounds = 1000;
static constexpr std::string_view SALT = SAVE_SALT;							// Set by the build, like the pass phrase
static_assert(SALT.size() == 16, "SAVE_SALT takes 16 characters");

static void Check(int inResult, const char *inWhat) { if (inResult <= 0) throw std::runtime_error(inWhat); }

/// Makes the key from the secret. That takes a thousand rounds, so the last key is remembered
static const Key &GetKey(std::string_view inSecret)
{
	static std::string secret;
	static Key key;
	if (secret != inSecret)
	{
		Check(PKCS5_PBKDF2_HMAC_SHA1(inSecret.data(), int(inSecret.size()), reinterpret_cast<const uint8_t *>(SALT.data()), int(SALT.size()), cRounds,
			int(key.size()), key.data()), "No key");
		secret = inSecret;
	}
	return key;
}

/// Enciphers or deciphers all bytes, with padding
static void Run(const Key &inKey, const uint8_t *inVector, bool inEncrypt, const uint8_t *inBytes, size_t inCount, Bytes &ioResult)
{
	const Cipher cipher(EVP_CIPHER_CTX_new(), &EVP_CIPHER_CTX_free);
	const size_t begin = ioResult.size();
	ioResult.resize(begin + inCount + cVectorSize);
	int done = 0, rest = 0;
	Check(EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, inKey.data(), inVector, inEncrypt), "No cipher");
	Check(EVP_CipherUpdate(cipher.get(), ioResult.data() + begin, &done, inBytes, int(inCount)), "Bad data");
	Check(EVP_CipherFinal_ex(cipher.get(), ioResult.data() + begin + done, &rest), "Padding is invalid and cannot be removed");
	ioResult.resize(begin + done + rest);
}

static std::string ToBase64(const Bytes &inBytes)
{
	std::string text((inBytes.size() + 2) / 3 * 4 + 1, 0);					// One more byte, since the library ends the text with a zero
	text.resize(EVP_EncodeBlock(reinterpret_cast<uint8_t *>(text.data()), inBytes.data(), int(inBytes.size())));
	return text;
}

static Bytes FromBase64(std::string_view inText)
{
	const size_t end = inText.find_last_not_of('=') + 1, padding = inText.size() - end;
	Bytes bytes(inText.size() / 4 * 3);
	if (padding > 2 || inText.size() % 4 != 0 || EVP_DecodeBlock(bytes.data(), reinterpret_cast<const uint8_t *>(inText.data()),
		int(inText.size())) != int(bytes.size()))
		throw std::runtime_error("Invalid Base64 text");
	bytes.resize(bytes.size() - padding);									// For each "=" at the end, the library adds a byte that isn't part of the data
	return bytes;
}

static void Require(std::string_view inValue, const char *inName) { if (inValue.empty()) throw std::invalid_argument(Text("No value for ", inName)); }

/// Reads the initialisation vector: its length, then its bytes. The length is checked, since the text may come from outside
static const uint8_t *ReadByteArray(const Bytes &inBytes)
{
	int32_t length;
	if (inBytes.size() < sizeof(length)) throw std::runtime_error("Stream did not contain properly formatted byte array");
	std::memcpy(&length, inBytes.data(), sizeof(length));
	if (length != cVectorSize || inBytes.size() < sizeof(length) + cVectorSize) throw std::runtime_error("Did not read byte array properly");
	return inBytes.data() + sizeof(length);
}

std::string StringCipher::EncryptStringAES(std::string_view inPlainText, std::string_view inSharedSecret)
{
	Require(inPlainText, "plainText");
	Require(inSharedSecret, "sharedSecret");
	Bytes bytes{ cVectorSize, 0, 0, 0 };
	bytes.resize(bytes.size() + cVectorSize);
	std::array<uint8_t, cVectorSize> vector;
	Check(RAND_bytes(vector.data(), cVectorSize), "No random bytes");
	std::copy(vector.begin(), vector.end(), bytes.end() - cVectorSize);
	Run(GetKey(inSharedSecret), vector.data(), true, reinterpret_cast<const uint8_t *>(inPlainText.data()), inPlainText.size(), bytes);
	return ToBase64(bytes);
}

std::string StringCipher::DecryptStringAES(std::string_view inCipherText, std::string_view inSharedSecret)
{
	Require(inCipherText, "cipherText");
	Require(inSharedSecret, "sharedSecret");
	const Bytes bytes = FromBase64(inCipherText);
	const uint8_t *const vector = ReadByteArray(bytes), *const text = vector + cVectorSize;
	Bytes plain;
	Run(GetKey(inSharedSecret), vector, false, text, bytes.data() + bytes.size() - text, plain);
	std::string_view found(reinterpret_cast<const char *>(plain.data()), plain.size());
	if (found.starts_with("\xef\xbb\xbf")) found.remove_prefix(3);			// Removes a byte-order mark
	return std::string(found);
}

std::string StringCipher::Encode(std::string_view inPlainText, std::string_view inPassPhrase)
{
	if (inPlainText.empty()) return { };
	try { return std::string(CRYPTED_PHRASE) + EncryptStringAES(inPlainText, inPassPhrase); }
	catch (const std::exception &) { Log::CaughtException("enciphering a saved value"); return std::string(inPlainText); }
}

std::string StringCipher::Decode(std::string_view inText, std::string_view inPassPhrase)
{
	if (!IsEnciphered(inText)) return std::string(inText);
	try { return DecryptStringAES(inText.substr(CRYPTED_PHRASE.size()), inPassPhrase); }
	catch (const std::exception &) { Log::CaughtException("deciphering a saved value"); return std::string(inText); }
}
