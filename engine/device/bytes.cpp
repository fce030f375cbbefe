/*
 * Turns whole strings of bytes into digests, Base64, cipher text or gzip and back, with OpenSSL
 * for the first three and libdeflate for the last. The functions share no changing state; each
 * sizes its output first, lets the library write into it and cuts it to the true length where that
 * differs. Encrypt pads and Decrypt strips, with RunCipher between them for both directions, so a
 * padding mode has to be handled alike on both sides.
 */
#include "engine/device/bytes.h"

#include "engine/core/errors.h"

#include <algorithm>
#include <libdeflate.h>
#include <memory>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace Bytes
{
static constexpr size_t blockSize = 16;

// First of all, so that the library outlives the threads that use it. Asked for nothing, it would do nothing.
[[maybe_unused]] static const int isReady = OPENSSL_init_crypto(OPENSSL_INIT_LOAD_CRYPTO_STRINGS, nullptr);

static const unsigned char* Data(std::string_view bytes)
{
    return reinterpret_cast<const unsigned char*>(bytes.data());
}
static unsigned char* Data(std::string& bytes)
{
    return reinterpret_cast<unsigned char*>(bytes.data());
}

static std::string Digest(std::string_view bytes, const EVP_MD* kind)
{
    // EVP_Digest isn't told how long the buffer is, so the string must have the size of the kind
    // before the call.
    std::string digest(size_t(EVP_MD_get_size(kind)), '\0');
    if (!EVP_Digest(bytes.data(), bytes.size(), Data(digest), nullptr, kind, nullptr))
        throw Error("The digest can't be made");
    return digest;
}

std::string Sha256(std::string_view bytes)
{
    return Digest(bytes, EVP_sha256());
}
std::string Md5(std::string_view bytes)
{
    return Digest(bytes, EVP_md5());
}

std::string ToBase64(std::string_view bytes)
{
    // Three bytes become four characters, and a started group counts as whole: 4 bytes give (4 +
    // 2) / 3 * 4 = 8, plus one for the zero.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0'); // the library ends it with a zero
    text.resize(size_t(EVP_EncodeBlock(Data(text), Data(bytes), int(bytes.size()))));
    return text;
}

std::string FromBase64(std::string_view text)
{
    size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
    std::string bytes(text.size() / 4 * 3, '\0');
    // The library would skip blanks at the ends, so they are refused here. "TWE=" has padding 1
    // and its first "=" at 3, which is 4 - 1, so it passes; "T=E=" fails at 1. A text with none of
    // these characters gives npos, which is larger than any position.
    bool clean = text.size() % 4 == 0 && text.find_first_of("= \t\r\n") >= text.size() - padding;
    if (!clean || EVP_DecodeBlock(Data(bytes), Data(text), int(text.size())) != int(bytes.size()))
        throw Error("The text is not Base64");
    // The decoder counts each "=" as a zero byte, which is why the check above expects the full
    // size and the padding goes only now: "TWE=" decodes to 3 bytes and keeps 2.
    bytes.resize(bytes.size() - padding);
    return bytes;
}

std::string Random(size_t count)
{
    std::string bytes(count, '\0');
    if (RAND_bytes(Data(bytes), int(count)) != 1)
        throw Error("The system has no random numbers");
    return bytes;
}

std::string PasswordHash(std::string_view password, std::string_view salt)
{
    // The cost numbers are part of the result: another 1 << 15, 8 or 1 gives another hash, and
    // kept ones no longer match. They need 128 * 8 * 32768 bytes, which is 32 MiB, within the
    // limit of 64 MiB.
    std::string hash(32, '\0');
    if (!EVP_PBE_scrypt(password.data(), password.size(), Data(salt), salt.size(), 1 << 15, 8, 1, 64 << 20, Data(hash),
                        hash.size()))
        throw Error("The password's hash can't be made");
    return hash;
}

// One run of the cipher over whole blocks.
static std::string RunCipher(std::string_view bytes, std::string_view key, std::string_view vector, bool encrypt)
{
    // The library takes key and vector as bare pointers and would read past the end of shorter
    // ones.
    if (key.size() != 32 || vector.size() != blockSize)
        throw ArgumentError("The cipher needs a key of 32 bytes and a vector of 16");
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string out(bytes.size(), '\0');
    int length = 0;
    // Padding is off because Encrypt and Decrypt do it themselves. So the output is as long as the
    // input, and one update yields every block without a final call.
    if (!EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, Data(key), Data(vector), encrypt) ||
        !EVP_CIPHER_CTX_set_padding(cipher.get(), 0) ||
        !EVP_CipherUpdate(cipher.get(), Data(out), &length, Data(bytes), int(bytes.size())))
        throw Error("The cipher failed");
    return out;
}

std::string Encrypt(std::string_view text, std::string_view key, std::string_view vector, PaddingMode padding)
{
    // From 1 to 16, never 0: a text of 20 bytes gives 12, one of 32 gives 16.
    size_t count = blockSize - text.size() % blockSize;
    std::string padded(text);
    switch (padding)
    {
    case PaddingMode::None:
        if (count != blockSize)
            throw ArgumentError("Without padding the text must fill whole blocks of 16 bytes");
        break;
    case PaddingMode::Zeros:
        // The remainder turns 16 into 0, so a text that already fills its blocks gets no zeros.
        padded.append(count % blockSize, '\0');
        break;
    case PaddingMode::PKCS7:
        // A full last block still gets 16 more bytes, so that Decrypt finds a count in the last
        // byte whatever the text's length.
        padded.append(count, char(count));
        break;
    case PaddingMode::ANSIX923:
        padded.append(count - 1, '\0').push_back(char(count));
        break;
    case PaddingMode::ISO10126:
        padded.append(count, char(count));
        RAND_bytes(Data(padded) + text.size(), int(count - 1));
        break;
    default:
        throw ArgumentError("Unknown padding " + ToText(padding));
    }
    return RunCipher(padded, key, vector, true);
}

std::string Decrypt(std::string_view bytes, std::string_view key, std::string_view vector, PaddingMode padding)
{
    if (bytes.size() % blockSize != 0)
        throw Error("The cipher text is cut off");
    std::string text = RunCipher(bytes, key, vector, false);
    if (padding == PaddingMode::None || padding == PaddingMode::Zeros)
        return text;

    // A char may be signed, so the mask brings the count into 0 to 255. An empty text has no last
    // byte and fails below with the count 0.
    size_t count = text.empty() ? 0 : size_t(text.back()) & 0xFF;
    if (count == 0 || count > blockSize)
        throw Error("The cipher text's padding is wrong");
    // The last byte was read as the count, so only those before it are compared: 4 4 4 4 for
    // PKCS7, 0 0 0 4 for ANSIX923. ISO10126 has random bytes there, which can't be checked.
    char filler = padding == PaddingMode::PKCS7 ? char(count) : '\0';
    if (padding != PaddingMode::ISO10126 &&
        !std::all_of(text.end() - long(count), text.end() - 1, [&](char c) { return c == filler; }))
        throw Error("The cipher text's padding is wrong");
    text.resize(text.size() - count);
    return text;
}

std::string Gzip(std::string_view text, CompressionLevel level)
{
    int effort = level == CompressionLevel::NoCompression ? 0 : level == CompressionLevel::Fastest ? 1 : 6;
    std::unique_ptr<libdeflate_compressor, decltype(&libdeflate_free_compressor)> compressor(
        libdeflate_alloc_compressor(effort), libdeflate_free_compressor);
    // The bound is the worst case for this length, so the compressor can't run out of room; the
    // resize then cuts the string to what was used.
    std::string out(libdeflate_gzip_compress_bound(compressor.get(), text.size()), '\0');
    out.resize(libdeflate_gzip_compress(compressor.get(), text.data(), text.size(), out.data(), out.size()));
    return out;
}

std::string Gunzip(std::string_view bytes)
{
    std::unique_ptr<libdeflate_decompressor, decltype(&libdeflate_free_decompressor)> decompressor(
        libdeflate_alloc_decompressor(), libdeflate_free_decompressor);
    std::string out;
    // A first guess at the unpacked size: 100 bytes get room for 1824. It is only a start, as the
    // loop doubles it when needed.
    std::string member(bytes.size() * 8 + 1024, '\0');
    do
    {
        size_t read = 0, written = 0;
        libdeflate_result result = libdeflate_gzip_decompress_ex(decompressor.get(), bytes.data(), bytes.size(),
                                                                 member.data(), member.size(), &read, &written);
        if (result == LIBDEFLATE_INSUFFICIENT_SPACE)
        {
            member.resize(member.size() * 2);
            // In a do-while loop this jumps to the condition. The bytes haven't moved on and still
            // begin with 0x1F, so the same member is tried again with more room.
            continue;
        }
        if (result != LIBDEFLATE_SUCCESS)
            throw Error("The compressed text is damaged or cut off");
        // The buffer is reused and mostly longer than the member, so only the written part counts.
        out.append(member, 0, written);
        bytes.remove_prefix(read);
        // The format allows several members in a row; anything else behind the first is filling.
    } while (bytes.starts_with('\x1F'));
    return out;
}
} // namespace Bytes
