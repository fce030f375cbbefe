#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "engine/core/json.h"

#include <functional>
#include <string>
#include <string_view>

// What a read found. The values are flags, so that several can be named at once.
ENUM(LoadResult, Unloaded = 0, Empty = 2, Unknown = 4, Loaded = 8, FutureVersion = 16, Modified = 32, Error = 128);

FLAGS(LoadResult);

// The container in which a save travels: a few named values in one text, with a digest that shows changes made outside
// of the game. There is one for the whole program: a read replaces its values, and a write carries along all that the
// last read brought.
class HashedDict
{
public:
    // Ends as Empty, Loaded or Error. Values whose state is among those to clear are thrown away, which reads as Empty.
    static LoadResult ReadState(std::string_view text, LoadResult cleared);
    static LoadResult LoadState();

    // The same in two steps. The first one, which takes long, may run on any thread once the container is prepared.
    struct Decoded
    {
        LoadResult result = LoadResult::Empty;
        Json values = Json::NewObject();
        bool isForged = false;
        std::string error;
    };
    static void Prepare();
    static Decoded Decode(std::string_view text, LoadResult cleared);
    static LoadResult Adopt(Decoded decoded);

    // These need a read before them, at least of no text.
    static std::string GetString(std::string_view key, std::string_view otherwise = "");
    static void SetInt(std::string_view key, int value);
    static void SetString(std::string_view key, std::string value);

    // The container's text, stamped with the time and the app's version.
    static std::string GetState() { return StateMaker()(); }
    // The same for a container that holds nothing but these stamps.
    static std::string EmptyState();
    // Makes the text of what the container holds now. It may be called on any thread, and later.
    // A large value may be handed over as it is: its text is made there, too, and the container itself forgets it.
    static std::function<std::string()> StateMaker(std::string_view key = "", Json content = {});

    // The values alone, without digest.
    static std::string GetSerialisedData();
    static bool DeserialiseData(std::string_view text);
};
