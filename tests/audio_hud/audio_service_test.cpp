/*
 * Clicks two widgets and fires one combined event while an AudioService is listening, then
 * compares the names of the sounds that were played. The capture has to begin before the first
 * click.
 */
#include "engine/core/content.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "game/audio_hud/audio_service.h"
#include "game/framework/events/event_manager.h"

#include <gtest/gtest.h>

TEST(AudioService, ButtonsAreHeard)
{
    FrameLoop loop;
    World world;
    EventManager::Init();
    Ref<AudioService> service = New<AudioService>();
    service->InitEssentials();

    Sound::Capture sounds;
    Instantiate("widgets/button").Need<Button>().Click();
    Instantiate("widgets/close_button").Need<Button>().Click();
    // One event may carry several kinds. They are heard as In, then Out, although they are written
    // the other way round.
    EventManager::Fire(UISoundType::UI_Out | UISoundType::UI_In, "both");
    EXPECT_EQ(sounds.Played(), (std::vector<std::string>{"UI_In", "UI_Out", "UI_In", "UI_Out"}));

    // Each kind has its sound.
    for (const EnumTable::Member& kind : EnumTableOf(UISoundType()).Members())
        EXPECT_TRUE(Sound::Find(kind.name)) << kind.name;
    EventManager::Init();
}
