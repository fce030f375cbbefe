#include "engine/device/bytes.h"

#include "engine/core/errors.h"

#include <algorithm>
#include <memory>
#include <openssl/evp.h>
#include <openssl/rand.h>
#include <zlib.h>

namespace Bytes
{
static constexpr size_t blockSize = 16;
static constexpr int gzipFormat = MAX_WBITS + 16;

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
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0'); // the library ends it with a zero
    text.resize(size_t(EVP_EncodeBlock(Data(text), Data(bytes), int(bytes.size()))));
    return text;
}

std::string FromBase64(std::string_view text)
{
    size_t padding = text.ends_with("==") ? 2 : text.ends_with("=") ? 1 : 0;
    std::string bytes(text.size() / 4 * 3, '\0');
    bool clean = text.size() % 4 == 0 && text.find_first_of("= \t\r\n") >= text.size() - padding;
    if (!clean || EVP_DecodeBlock(Data(bytes), Data(text), int(text.size())) < 0)
        throw Error("The text is not Base64");
    bytes.resize(bytes.size() - padding);
    return bytes;
}

// One run of the cipher over whole blocks.
static std::string RunCipher(std::string_view bytes, std::string_view key, std::string_view vector, bool encrypt)
{
    if (key.size() != 32 || vector.size() != blockSize)
        throw ArgumentError("The cipher needs a key of 32 bytes and a vector of 16");
    std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)> cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    std::string out(bytes.size(), '\0');
    int length = 0;
    if (!EVP_CipherInit_ex(cipher.get(), EVP_aes_256_cbc(), nullptr, Data(key), Data(vector), encrypt) ||
        !EVP_CIPHER_CTX_set_padding(cipher.get(), 0) ||
        !EVP_CipherUpdate(cipher.get(), Data(out), &length, Data(bytes), int(bytes.size())))
        throw Error("The cipher failed");
    return out;
}

std::string Encrypt(std::string_view text, std::string_view key, std::string_view vector, PaddingMode padding)
{
    size_t count = blockSize - text.size() % blockSize;
    std::string padded(text);
    switch (padding)
    {
    case PaddingMode::None:
        if (count != blockSize)
            throw ArgumentError("Without padding the text must fill whole blocks of 16 bytes");
        break;
    case PaddingMode::Zeros:
        padded.append(count % blockSize, '\0');
        break;
    case PaddingMode::PKCS7:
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

    size_t count = text.empty() ? 0 : size_t(text.back()) & 0xFF;
    if (count == 0 || count > blockSize)
        throw Error("The cipher text's padding is wrong");
    char filler = padding == PaddingMode::PKCS7 ? char(count) : '\0';
    if (padding != PaddingMode::ISO10126 &&
        !std::all_of(text.end() - long(count), text.end() - 1, [&](char c) { return c == filler; }))
        throw Error("The cipher text's padding is wrong");
    text.resize(text.size() - count);
    return text;
}

std::string Gzip(std::string_view text, CompressionLevel level)
{
    int zlibLevel = level == CompressionLevel::NoCompression ? Z_NO_COMPRESSION
                    : level == CompressionLevel::Fastest     ? Z_BEST_SPEED
                                                             : Z_DEFAULT_COMPRESSION;
    constexpr int defaultMemory = 8; // with more, the library's bound is too small
    z_stream stream{};
    if (deflateInit2(&stream, zlibLevel, Z_DEFLATED, gzipFormat, defaultMemory, Z_DEFAULT_STRATEGY) != Z_OK)
        throw Error("The compressor can't start");
    std::string out(deflateBound(&stream, text.size()), '\0');
    stream.next_in = const_cast<Bytef*>(Data(text));
    stream.avail_in = uInt(text.size());
    stream.next_out = Data(out);
    stream.avail_out = uInt(out.size());
    int result = deflate(&stream, Z_FINISH);
    out.resize(stream.total_out);
    deflateEnd(&stream);
    if (result != Z_STREAM_END)
        throw Error("The compressor failed");
    return out;
}

std::string Gunzip(std::string_view bytes)
{
    z_stream stream{};
    if (inflateInit2(&stream, gzipFormat) != Z_OK)
        throw Error("The decompressor can't start");
    stream.next_in = const_cast<Bytef*>(Data(bytes));
    stream.avail_in = uInt(bytes.size());

    std::string out;
    std::string block(256 * 1024, '\0');
    int result;
    do
    {
        stream.next_out = Data(block);
        stream.avail_out = uInt(block.size());
        result = inflate(&stream, Z_NO_FLUSH);
        out.append(block, 0, block.size() - stream.avail_out);
        // The format allows several members in a row; anything else behind the first is filling.
        if (result == Z_STREAM_END && stream.avail_in > 0 && *stream.next_in == 0x1F)
            result = inflateReset(&stream);
    } while (result == Z_OK);
    inflateEnd(&stream);
    if (result != Z_STREAM_END)
        throw Error("The compressed text is damaged or cut off");
    return out;
}
} // namespace Bytes
