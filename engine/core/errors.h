#pragma once

#include <stdexcept>
#include <string>

// Misuse throws one of these, with the fixed text that the class promises.
class Error : public std::runtime_error
{
public:
    explicit Error(const std::string& text) : std::runtime_error(text) {}
};

// The operation can't be done now, or not on this object.
class InvalidOperationError : public Error
{
public:
    using Error::Error;
};

// An argument is outside of what the operation takes.
class ArgumentError : public Error
{
public:
    using Error::Error;
};

class KeyNotFoundError : public Error
{
public:
    using Error::Error;
};

// A wait whose cancellation was asked for. Not a failure: nothing logs it.
class CancelledError : public Error
{
public:
    CancelledError() : Error("A task was canceled.") {}
    using Error::Error;
};
