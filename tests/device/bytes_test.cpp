/*
 * Checks the encoding, hashing, encryption and packing helpers in three ways: against fixed
 * results, by going there and back, and with damaged input that has to throw. The tests share one
 * key and iv, derived from fixed words so that the ciphers can be compared letter by letter.
 */
#include "engine/device/bytes.h"

#include "engine/core/errors.h"

#include <gtest/gtest.h>

using namespace Bytes;

static const std::string key = Sha256("QuartzMoon");
static const std::string iv = Md5("RiverFox");

TEST(Bytes, AgreeWithOtherPrograms)
{
    EXPECT_EQ(ToBase64(Sha256("abc")), "ungWv48Bz+pBQUDeXa4iI7ADYaOWF3qctBD/YfIAFa0=");
    EXPECT_EQ(ToBase64(Md5("abc")), "kAFQmDzST7DWlj99KOF/cg==");

    // Blocks have 16 bytes. Fifteen letters and one byte of padding fill one; sixteen letters
    // leave no room, so PKCS7 adds a whole block, while None and Zeros add nothing.
    struct
    {
        const char* text;
        PaddingMode padding;
        const char* cipher;
    } cases[] = {
        {"fifteen letters", PaddingMode::PKCS7, "fdgUquvz9cF4PGVNGnncIg=="},
        {"sixteen letters!", PaddingMode::PKCS7, "kC9TuC+XotU0+MjUQwVVDDLsbsCdfboNDLp7T7Ngvok="},
        {"sixteen letters!", PaddingMode::None, "kC9TuC+XotU0+MjUQwVVDA=="},
        {"sixteen letters!", PaddingMode::Zeros, "kC9TuC+XotU0+MjUQwVVDA=="},
    };
    for (const auto& c : cases)
        EXPECT_EQ(ToBase64(Encrypt(c.text, key, iv, c.padding)), c.cipher) << c.text << ToText(c.padding);

    std::string zipped = FromBase64("H4sIAAAAAAAAA8tIzcnJV8hAJwHjUT2NFwAAAA==");
    EXPECT_EQ(Gunzip(zipped), "hello hello hello hello");
    // Packed parts that follow each other are unpacked as one text, and zero bytes after the last
    // are skipped.
    EXPECT_EQ(Gunzip(zipped + zipped), "hello hello hello hellohello hello hello hello");
    EXPECT_EQ(Gunzip(zipped + std::string(9, '\0')), "hello hello hello hello");
}

TEST(Bytes, EveryTextComesBack)
{
    std::string all;
    for (unsigned i = 0; i < 1'000'000; ++i)
        all += char(i * i >> 7);
    // Lengths on both sides of the limits: groups of three for Base64 and blocks of sixteen for
    // the cipher.
    for (size_t length : {0, 1, 2, 3, 15, 16, 17, 1'000'000})
    {
        std::string text = all.substr(0, length);
        EXPECT_EQ(FromBase64(ToBase64(text)), text);
        for (auto level : {CompressionLevel::Optimal, CompressionLevel::Fastest, CompressionLevel::NoCompression})
            EXPECT_EQ(Gunzip(Gzip(text, level)), text) << length;
        for (auto padding : {PaddingMode::PKCS7, PaddingMode::ANSIX923, PaddingMode::ISO10126})
            EXPECT_EQ(Decrypt(Encrypt(text, key, iv, padding), key, iv, padding), text) << length << ToText(padding);
        // Zeros used as padding cannot be told from zeros of the text, so only the beginning is
        // compared.
        EXPECT_TRUE(Decrypt(Encrypt(text, key, iv, PaddingMode::Zeros), key, iv, PaddingMode::Zeros).starts_with(text));
    }
}

TEST(Bytes, DamagedOnesAreErrors)
{
    for (const char* text : {"abc", "ab=c", "=abc", "a===", "ab c", "ab\nc", "äbc", "abcd----"})
        EXPECT_THROW(FromBase64(text), Error) << text;

    std::string cipher = Encrypt("fifteen letters", key, iv, PaddingMode::PKCS7);
    EXPECT_THROW(Decrypt(cipher, Sha256("QuartzSun"), iv, PaddingMode::PKCS7), Error);
    // Fifteen bytes are no whole block.
    EXPECT_THROW(Decrypt(cipher.substr(1), key, iv, PaddingMode::PKCS7), Error);
    EXPECT_THROW(Decrypt("", key, iv, PaddingMode::PKCS7), Error);
    EXPECT_THROW(Encrypt("fifteen letters", key, iv, PaddingMode::None), ArgumentError);

    std::string zipped = Gzip("fifteen letters", CompressionLevel::Fastest);
    EXPECT_THROW(Gunzip(zipped.substr(0, zipped.size() - 1)), Error);
    EXPECT_THROW(Gunzip(""), Error);
    // A plain gzip header has ten bytes, so this hits the packed data behind it.
    zipped[12] ^= 1;
    EXPECT_THROW(Gunzip(zipped), Error);
}
