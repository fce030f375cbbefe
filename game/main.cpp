#include "game/devtools/balance_bot/bot_folder.h"
#include "game/program/program.h"

#include <cstdio>
#include <exception>

int main(int count, char** arguments)
{
    try
    {
        ProgramOptions options = ReadOptions(count, arguments);
        if (options.help)
        {
            std::printf("%s", OptionsHelp().c_str());
            return 0;
        }
        return Program(options).Run();
    }
    catch (const BotFolder::NotHisError& error)
    {
        std::printf("%s\n", error.what());
        return 1;
    }
    catch (const std::exception& error)
    {
        std::fprintf(stderr, "%s\n", error.what());
        return 2;
    }
}
