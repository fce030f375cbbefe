/*
 * Plays one commercial by the clock. Play fills the stage, resets the counters, hushes the game
 * and opens the panel; from then on OnUpdate turns the time since Play into a picture and sounds,
 * and closes at the end. The curtains run beside that as tasks of their own and hide the change
 * between game and stage. When the panel turns off, the time is kept, by which IsWatched judges.
 */
#include "game/ads/panels/pnl_commercial.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/scene/easing.h"
#include "engine/sound/sound.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ads/commercial.h"
#include "game/ui/music/audio_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/text_mesh_effect.h"
#include "game/ui/texts/ui_loc_label_text_mesh.h"

#include <cmath>
#include <glm/common.hpp>
#include <glm/gtc/constants.hpp>

// When somebody or something comes, in seconds.
static constexpr float speakerComes = 0.6f, speaks = 1, thingFalls = 2.5f, thingLands = 2.75f, brandComes = 4,
                       lineComes = 4.7f;

DESCRIBE(PNL_Commercial)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(stage, leftCurtain, rightCurtain, rays, speaker, bubble, saysText, thing, brandText, lineText, signs,
           present, presentPicture, presentText, ring, secondsText);
}

void PNL_Commercial::Play(const Commercial& commercial, const AdPresent& promised, bool neverEnds)
{
    // Asked once only, because each call moves the turn on. With nobody hired, the speaker and his
    // bubble stay away.
    const std::string speakerPicture = Programme::NextSpeaker();
    speaker->GetObject().SetActive(!speakerPicture.empty());
    speaker->GetObject().Need<Image>().SetPicture(speakerPicture);
    bubble->SetActive(!speakerPicture.empty());
    saysText->Set(commercial.says);
    // The bubble is as wide as its text and 48 more, so the text has to be set first: 300 makes
    // 348.
    Rect::Of(*bubble)->SetSize({saysText->GetLabel().PreferredSize(480).x + 48, 116});
    thing->GetObject().Need<Image>().SetPicture(commercial.picture);
    brandText->Set(commercial.brand);
    lineText->Set(commercial.line);
    // An empty picture means that nothing is promised, as PresentOfShow says when there is no
    // request.
    const bool pays = !promised.picture.empty();
    present->SetActive(pays);
    Rect::Of(*present)->Parent()->SetSize({pays ? 330 : 90, 84}); // the ring stands there in any case
    presentPicture->SetPicture(promised.picture);
    presentText->SetText(promised.text);

    startTime = Time::Unscaled();
    // What was watched of the last film must not count for this one.
    lastTime = watchedSeconds = 0;
    wordsShown = 0;
    isStuck = neverEnds;
    doNotDisturb.emplace();
    HushGame(true);
    // Puts everything in its first pose before the panel is seen; else the end of the last film
    // would show.
    ShowMoment(0);
    Sound::Play("AD_Jingle");
    GetPanelService().ShowExplicit(PanelId());
}

void PNL_Commercial::Close()
{
    if (IsOpen())
        GetPanelService().Hide(PanelId());
}

void PNL_Commercial::OnUpdate()
{
    if (!IsOpen())
        return;
    // A stuck film stands at 7.9 seconds, so it never reaches the end, nor the gong.
    const float time = std::min(float(Time::Unscaled() - startTime), isStuck ? length - 0.1f : length);
    ShowMoment(time);
    // Hands over the stretch since the last frame and remembers the new time. It comes before
    // Close, so that the gong at 8 is still struck.
    PlaySounds(std::exchange(lastTime, time), time);
    if (time >= length)
        Close();
}

void PNL_Commercial::OnTurnOff()
{
    // Read from the clock and not from lastTime, which stops at 7.9 in a stuck film.
    watchedSeconds = float(Time::Unscaled() - startTime);
}

void PNL_Commercial::OnHidden()
{
    doNotDisturb.reset();
}

// However it ends
void PNL_Commercial::OnDisable()
{
    HushGame(false);
}

void PNL_Commercial::HushGame(bool hushed)
{
    AudioService::HushCity(*this, hushed);
    Sound::Hush("Music", *this, hushed);
}

// Curtains: they close over the game, and open before it again.

Task<> PNL_Commercial::TurnOn()
{
    // The stage appears only behind closed curtains, so nobody sees it pop up over the game. The
    // clock has been running since Play, so this is part of the eight seconds.
    stage->SetActive(false);
    signs->SetActive(true);
    co_await MoveCurtains(1, 0.15f);
    stage->SetActive(true);
    co_await MoveCurtains(0, 0.6f);
}

Task<> PNL_Commercial::TurnOff()
{
    co_await MoveCurtains(1, 0.2f);
    stage->SetActive(false);
    signs->SetActive(false);
    co_await MoveCurtains(-1, 0.3f);
}

// 1 is closed, 0 gathered on both sides of the stage, -1 out of sight.
Task<> PNL_Commercial::MoveCurtains(float to, float seconds)
{
    // Each movement takes a number, and one that finds a newer number gives up, so two never pull
    // at the curtains at once. The new one begins where they hang now, without a jump.
    const int move = ++curtainMoves;
    const float from = closed;
    const double start = Time::Unscaled();
    for (float part = 0; part < 1 && move == curtainMoves;)
    {
        co_await NextFrame();
        if (move != curtainMoves) // another movement has taken over
            co_return;
        part = std::min(float(Time::Unscaled() - start) / seconds, 1.0f);
        closed = glm::mix(from, to, ApplyEasing(Easing::InOutQuad, part));
        PlaceCurtains();
    }
}

void PNL_Commercial::PlaceCurtains()
{
    constexpr float narrowest = 60, lightAbove = 112; // beside the stage, and above and below it together
    const glm::vec2 screen = leftCurtain->Parent()->Size();
    const glm::vec2 size = Rect::Of(*stage)->Size();
    // The tighter direction decides. A stage of 1000 x 600 on a screen of 1920 x 1080 could grow
    // 1.8 times in width but only 1.61 in height, so it takes 1.61, and some 153 are left on each
    // side.
    const float scale = std::min((screen.x - 2 * narrowest) / size.x, (screen.y - lightAbove) / size.y);
    stage->SetLocalScale(glm::vec3(scale));
    const float narrow = (screen.x - size.x * scale) / 2;
    // Closed, each curtain reaches 2 beyond the middle, so no gap stays between them. Below 0 they
    // keep their narrow width and slide outwards by it instead.
    const float width = glm::mix(narrow, screen.x / 2 + 2, std::max(closed, 0.0f));
    const float outside = narrow * std::max(-closed, 0.0f);
    leftCurtain->SetSize({width, screen.y});
    leftCurtain->SetOffset({-outside, 0});
    rightCurtain->SetSize({width, screen.y});
    rightCurtain->SetOffset({outside, 0});
}

// The show

static int Stamp(const UILocLabelTextMesh& text, float part)
{
    Label& label = text.GetLabel();
    return StampWords(label.LaidOut(label.GetRect().LocalArea()), part);
}

void PNL_Commercial::ShowMoment(float time)
{
    // How far a movement is that begins at a given second: the bubble, from 1 on for 0.25, is
    // halfway at 1.125 before easing. Clamped, it rests at its start before and at its end after,
    // so any time gives a whole picture.
    const auto part = [time](float at, float seconds, Easing easing)
    { return ApplyEasing(easing, std::clamp((time - at) / seconds, 0.0f, 1.0f)); };
    // Again in every frame, so that stage and curtains follow a change of the window even while
    // they rest.
    PlaceCurtains();
    speaker->SetOffset({-700 * (1 - part(speakerComes, 0.5f, Easing::OutBack)), 0});
    bubble->SetLocalScale(glm::vec3(part(speaks, 0.25f, Easing::OutBack)));
    // Half a sine wave: 0 at the landing, 1 in between, 0 again at the end. The speaker shrinks to
    // 0.93 of his height and rises again.
    const float ducks = std::sin(glm::pi<float>() * part(thingLands, 0.4f, Easing::OutQuad));
    speaker->GetObject().SetLocalScale({1, 1 - 0.07f * ducks, 1});
    thing->GetObject().SetLocalRotation(FromEuler({0, 0, 3 * std::sin(2.2f * time)}));
    thing->SetOffset({0, 1000 * (1 - part(thingFalls, 0.9f, Easing::OutBounce))});
    rays->SetLocalScale(glm::vec3(part(thingFalls, 0.5f, Easing::OutQuad)));
    rays->SetLocalRotation(FromEuler({0, 0, -12 * time}));

    const int words = Stamp(*brandText, part(brandComes, 0.6f, Easing::Linear)) +
                      Stamp(*lineText, part(lineComes, 1.6f, Easing::Linear));
    // One stamp for a frame in which words were added, however many they were.
    if (words > std::exchange(wordsShown, words))
        Sound::Play("AD_Stamp");
    ring->SetFill(time / length);
    // Rounded up, so it begins with 8, still says 1 at 7.9 and reaches 0 only at the end.
    secondsText->SetText(ToText(int(std::ceil(length - time))));
}

void PNL_Commercial::PlaySounds(float from, float to)
{
    // A cue sounds in the one frame that passes it: from 2.7 to 2.8 strikes the drum of 2.75. The
    // start is left out and the end counts, so none sounds twice and the gong at exactly 8 isn't
    // lost.
    static constexpr std::pair<float, const char*> cues[] = {
        {speakerComes, "AD_Speaker"}, {thingLands, "AD_Drum"}, {length, "AD_Gong"}};
    for (const auto& [at, sound] : cues)
        if (from < at && to >= at)
            Sound::Play(sound);
}
