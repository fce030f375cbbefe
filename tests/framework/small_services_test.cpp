/*
 * Checks picture loading and cutscene playback while a frame loop runs. Loads are tasks that are
 * still open when they are returned, so the loop has to run before their results are read.
 * Cutscenes are requested through an event that carries the player and a callback, and a counter
 * shows which of them reached their end.
 */
#include "engine/core/log.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "engine/ui/picture_index.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/helpers/scene_utils.h"
#include "game/framework/services/camera_service.h"

#include <gtest/gtest.h>

class SmallServices : public testing::Test
{
protected:
    FrameLoop loop;
    World world;
};

TEST_F(SmallServices, AFaceStandsInForAPictureThatIsNotThere)
{
    Log::Capture log;
    Task<std::string> coin = AssetLoadingUtilities::LoadSpriteAsync("S_Icn_Currency_Soft");
    Task<std::string> lost = AssetLoadingUtilities::LoadSpriteAsync("S_Icn_Lost");
    EXPECT_FALSE(coin.IsDone());
    loop.Run(0.1);
    EXPECT_EQ(coin.Result(), "S_Icn_Currency_Soft");
    // The missing name is not handed back: the result is a name that the index does know.
    EXPECT_TRUE(PictureIndex::Find(lost.Result()));
    EXPECT_TRUE(log.Has(Severity::Warning, "Unable to find icon at address S_Icn_Lost!"));
}

TEST_F(SmallServices, CutscenesTellWhenTheyHavePlayedToTheEnd)
{
    EventManager::Init();
    auto service = New<CameraService>();
    service->InitFinal();
    auto clip = AnimationController::Build(Json::Parse(R"({
        "clips": { "Fly": { "keys": { "Object.position": [[0, [0, 0, 0]], [2, [0, 0, 9]]] } } },
        "states": { "Fly": {} } })"),
                                           "flight");
    int finished = 0;
    auto play = [&]() -> Animator&
    {
        Animator& player = world.NewObject("Flight").Add<Animator>();
        player.SetController(clip);
        EventManager::Fire(CameraService::RequestPlayCutsceneData{&player, [&](Animator&) { ++finished; }}, service);
        return player;
    };
    // Both players use the same clip of 2 seconds and the same counter.
    Animator& whole = play();
    Animator& brokenOff = play();
    loop.Run(1);
    EXPECT_EQ(finished, 0);
    // Switched off after 1 of its 2 seconds, this player never reports an end. The other has
    // played 2.5 seconds by the last check, so the count is 1.
    brokenOff.SetEnabled(false);
    loop.Run(1.5);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(whole.GetObject().Position().z, 9);
}
