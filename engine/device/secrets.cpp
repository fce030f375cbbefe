/*
 * Keeps each secret in a file of its own: a random vector of 16 bytes, then the text encrypted
 * with the device's key. Get and Set fetch that key through DeviceKey, which draws and stores a
 * new one when it finds none of the right size.
 */
#include "engine/device/secrets.h"

#include "engine/core/log.h"
#include "engine/core/safe_path.h"
#include "engine/core/text.h"
#include "engine/device/bytes.h"
#include "engine/device/files.h"

namespace Secrets
{
// The key lies where a secret of this name would, so no secret may be called that.
static constexpr std::string_view device = "device"; // the key of all others
static constexpr size_t keySize = 32;
static constexpr size_t vectorSize = 16;

// Folders that the game makes are open to their owner only.
static std::string PathOf(std::string_view name)
{
    return SafePath(Files::DataFolder(), Format("Secrets/{0}.secret", name));
}

// A key file that can't be read throws and is not replaced. A new key is on disk before it locks
// anything.
static std::string DeviceKey()
{
    const std::string path = PathOf(device);
    if (std::optional<std::string> key = Files::Read(path); key && key->size() == keySize)
        return *key;
    std::string key = Bytes::Random(keySize);
    Files::Write(path, key);
    return key;
}

std::string Get(std::string_view name)
{
    try
    {
        std::optional<std::string> file = Files::Read(PathOf(name));
        if (!file || file->size() < vectorSize)
            return "";
        std::string_view bytes = *file;
        return Bytes::Decrypt(bytes.substr(vectorSize), DeviceKey(), bytes.substr(0, vectorSize),
                              Bytes::PaddingMode::PKCS7);
    }
    catch (const Error& error)
    {
        Log::Warning(Format("The secret {0} can't be read: {1}", name, error.what()));
        return "";
    }
}

void Set(std::string_view name, std::string_view text)
{
    // Drawn anew for each call, so that equal texts don't give equal files.
    std::string vector = Bytes::Random(vectorSize);
    Files::Write(PathOf(name), vector + Bytes::Encrypt(text, DeviceKey(), vector, Bytes::PaddingMode::PKCS7));
}

void Forget(std::string_view name)
{
    Files::Delete(PathOf(name));
}

void ReplaceLostKey()
{
    try
    {
        Files::Read(PathOf(device));
    }
    catch (const FileError& error)
    {
        // A shortage says nothing against the key, so it stays. Otherwise the file is moved away,
        // and DeviceKey draws a new key at its next call.
        if (error.IsShortage())
            throw;
        Log::Warning(Format("{0}. It is kept as {1}", error.what(), Files::SetAside(PathOf(device))));
    }
}
} // namespace Secrets
