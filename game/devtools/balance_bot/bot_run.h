#pragma once

#include <string>

struct BotOptions
{
    std::string profile; // empty: a person plays
    int untilCity = 0;   // counted from 1; 0: to the end of the last one
    int seed = 1;
    bool goesOn = false; // from his save
};

// A run of the automated player from the command line: it begins with the program, and ends it.
class BotRun
{
public:
    static void Begin(const BotOptions& options); // before the game starts
    static void Update();                         // once a frame: quits when there is nothing more to see
    static float FrameSeconds();                  // nobody looks: frames may be long
    static int Finish();                          // says how it ended; the program's exit code
    static bool GotStuck() { return gotStuck; }
    static void ShowFighters(); // nobody has looked so far: they are without figures

private:
    static void End(int code, std::string how, bool stuck = false);

    static inline BotOptions options;
    static inline int exitCode = 1;
    static inline bool gotStuck = false;
    static inline std::string ending;
};
