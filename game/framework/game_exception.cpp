/*
 * Logs the message on construction, so even a caught exception leaves a trace.
 */
#include "game/framework/game_exception.h"

#include "engine/core/log.h"

GameException::GameException(const std::string& message) : Error(message)
{
    Log::Error(message);
}
