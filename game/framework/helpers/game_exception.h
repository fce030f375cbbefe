#pragma once

#include "engine/core/errors.h"
#include "engine/core/log.h"

// An error of the game's rules. It is written to the error log when it is made, whether or not anybody catches it.
class GameException : public Error
{
public:
    GameException() : GameException("A runtime error of the engine occurred.") {}
    explicit GameException(const std::string& message) : Error(message) { Log::Error(message); }
};
