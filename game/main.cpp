#include "game/devtools/balance_bot/bot_folder.h"
#include "game/program/program.h"

#include <chrono>
#include <cstdio>
#include <exception>
#include <thread>
#include <unistd.h>

// All is written by then. Headphones that ring, or a drive whose server is gone, may never let go of the program: then
// it ends without them.
static void EndSoon(int code)
{
    static constexpr std::chrono::seconds patience{4};
    auto end = [code]
    {
        std::this_thread::sleep_for(patience);
        Program::LetGoOfDataFolder(); // such a drive may hold the process for longer
        _exit(code);
    };
    std::thread(end).detach();
}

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
        Program program(options);
        if (!options.headless)
            program.OnSaved(&EndSoon);
        return program.Run();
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
