#pragma once

#include "engine/core/errors.h"

// A data folder in which the automated player may play. He marks his own, and enters no other.
namespace BotFolder
{
class NotHisError : public Error
{
public:
    using Error::Error;
};

bool IsPlayers(const std::string& folder); // none at all, or that of the desktop's own game
void Take(const std::string& folder);      // throws where a person plays, and has changed nothing then
void Leave(const std::string& folder);     // a person plays in it from now on
} // namespace BotFolder
