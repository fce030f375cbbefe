#pragma once

#include <atomic>
#include <string>

// Keeps other processes out of something, as long as the object lives. It ends with its process, however that ends.
// On a drive that knows no locks it keeps nobody out.
class FileLock
{
public:
    FileLock() = default;                             // of nothing
    static FileLock TryTake(const std::string& path); // holds nothing where another has it; the file stays
    static FileLock Take(const std::string& path);    // waits for the other one

    FileLock(FileLock&& other) noexcept : descriptor(other.descriptor.exchange(-1)) {}
    FileLock& operator=(FileLock other) noexcept // any thread may let go of it: "lock = {}"
    {
        other.descriptor = descriptor.exchange(other.descriptor);
        return *this;
    }
    ~FileLock();

    explicit operator bool() const { return descriptor >= 0; }

private:
    static FileLock Open(const std::string& path, int operation);
    std::atomic<int> descriptor = -1;
};
