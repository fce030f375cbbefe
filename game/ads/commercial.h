#pragma once

#include "engine/scene/component.h"
#include "game/records/loc_id.h"

// Something that is praised for eight seconds: a file in content/templates/commercials.
class Commercial : public Component
{
public:
    static void Describe(Class<Commercial>& c);

    std::string picture;
    LocID says; // one of the player's own people, before the thing is seen
    LocID brand;
    LocID line;
};

// What is shown next. The save remembers it, so that none comes again before all others had their turn.
namespace Programme
{
const Commercial& Next();
inline std::string Wanted; // by developers, once: "commercials/AlibiClocks"
std::string NextSpeaker(); // the picture of one of the player's people, each time another one; empty when he has nobody
} // namespace Programme
