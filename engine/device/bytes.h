#pragma once

#include "engine/core/enum_names.h"

#include <string>
#include <string_view>

// Digests, Base64, ciphers and compression of whole texts of bytes. What can't be read back is an Error.
namespace Bytes
{
std::string Sha256(std::string_view bytes); // 32 bytes
std::string Md5(std::string_view bytes);    // 16 bytes

std::string ToBase64(std::string_view bytes);
std::string FromBase64(std::string_view text);

std::string Random(size_t count); // for keys and tickets

// Slow on purpose: whoever steals it needs years to find the password. The salt is drawn once for each.
std::string PasswordHash(std::string_view password, std::string_view salt);

// What fills the last block of 16 bytes. Zeros can't be told from the text, so they stay when it is read.
ENUM(PaddingMode, None = 1, PKCS7, Zeros, ANSIX923, ISO10126);

// AES-256 in CBC mode; the key has 32 bytes, the initialisation vector 16.
std::string Encrypt(std::string_view text, std::string_view key, std::string_view vector, PaddingMode padding);
std::string Decrypt(std::string_view bytes, std::string_view key, std::string_view vector, PaddingMode padding);

ENUM(CompressionLevel, Optimal, Fastest, NoCompression);

std::string Gzip(std::string_view text, CompressionLevel level);
std::string Gunzip(std::string_view bytes);
} // namespace Bytes
