/*
 * Passes requests for sounds on to the one SoundPlayer, and notes those that play, stop, hush or
 * set a volume as text in the innermost Capture. The note is made before the player is asked, so
 * it is there even when nothing comes to sound. Questions such as IsPlaying and CountPlaying leave
 * no note. Captures nest through a static pointer that each one takes over and gives back.
 */
#include "engine/sound/sound.h"

#include "engine/core/text.h"
#include "engine/sound/sound_listener.h"
#include "engine/sound/sound_player.h"

#include <algorithm>

namespace Sound
{
static Capture* capture = nullptr;

// Only the innermost capture receives requests; the outer one misses them. They have to end in the
// reverse order of their making, as locals do, or the pointer would name one that is gone.
Capture::Capture() : outer(capture)
{
    capture = this;
}

Capture::~Capture()
{
    capture = outer;
}

void Capture::Clear()
{
    requests.clear();
    played.clear();
}

void Record(std::string operation, std::string_view name, const std::string& arguments)
{
    if (!capture)
        return;
    // Compared before append below changes operation in place.
    if (operation == "Play")
        capture->played.emplace_back(name);
    capture->requests.push_back(operation.append(" ").append(name).append(arguments));
}

// ", volume 3, delay 0.5": what is as always goes without saying.
static std::string OptionsText(const SoundOptions& options)
{
    std::string text;
    auto add = [&](const char* what, const std::string& value) { text.append(", ").append(what) += " " + value; };
    if (options.volume != 1)
        add("volume", ToText(options.volume));
    if (options.delay != 0)
        add("delay", ToText(options.delay));
    if (options.startTime != 0)
        add("start", ToText(options.startTime));
    if (!options.requester.empty())
        add("for", options.requester);
    return text;
}

static std::string FadeText(float fade)
{
    return fade > 0 ? ", fade " + ToText(fade) : "";
}

Ref<Playback> Play(std::string_view item, const SoundOptions& options)
{
    Record("Play", item, OptionsText(options));
    return SoundPlayer::Current().Play(item, nullptr, options);
}

Ref<Playback> PlayAt(std::string_view item, SceneObject* place, const SoundOptions& options)
{
    // Noted as "Play" too, so that the name also lands in Played; only the place at the end tells
    // the two apart.
    Record("Play", item, OptionsText(options) + (place ? ", at " + place->Path() : ", at the listener"));
    // A given place needs no listener here; only a sound without a place does.
    return place || SoundListener::Current() ? SoundPlayer::Current().Play(item, place, options) : nullptr;
}

void Stop(std::string_view item, float fade)
{
    Record("Stop", item, FadeText(fade));
    // Stops all playbacks of that name, those still waiting for their delay included.
    for (const Ref<Playback>& playback : SoundPlayer::Current().playbacks)
        if (playback->Item().name == item)
            playback->Stop(fade);
}

bool IsPlaying(std::string_view item)
{
    const auto& playbacks = SoundPlayer::Current().playbacks;
    return std::any_of(playbacks.begin(), playbacks.end(),
                       [item](const Ref<Playback>& playback)
                       { return playback->IsPlaying() && playback->Item().name == item; });
}

SoundItem* Find(std::string_view item)
{
    return SoundPlayer::Current().Find(item);
}

void StopCategory(std::string_view category, float fade)
{
    Record("StopCategory", category, FadeText(fade));
    for (const Ref<Playback>& playback : SoundPlayer::Current().playbacks)
        if (playback->Item().category == category)
            playback->Stop(fade);
}

int CountPlaying(std::string_view category)
{
    const auto& playbacks = SoundPlayer::Current().playbacks;
    return int(std::count_if(playbacks.begin(), playbacks.end(),
                             [category](const Ref<Playback>& playback)
                             { return playback->IsPlaying() && playback->Item().category == category; }));
}

float CategoryVolume(std::string_view category)
{
    return SoundPlayer::Current().CategoryVolume(category);
}

void SetCategoryVolume(std::string_view category, float volume)
{
    Record("SetCategoryVolume", category, ", " + ToText(volume));
    // The entry is made on the first call, also for a category that no item has.
    SoundPlayer::Current().categoryVolumes[std::string(category)] = volume;
}

void Hush(std::string_view category, const Object& by, bool hushed)
{
    // Reads "Hush Music" when it begins and "Hush Music, no longer" when it ends.
    Record("Hush", category, hushed ? "" : ", no longer");
    // The wish is kept under its asker, so that one who gives up doesn't end the hush of another.
    SoundPlayer::Current().hushed[std::string(category)].Want(by, hushed);
}
} // namespace Sound
