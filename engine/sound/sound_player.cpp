/*
 * Plays sounds by name and works out, frame by frame, how loud each one is. Play looks up the item
 * and either hands back a playback that already serves the request or adds a new one to the list;
 * it does not touch the device. Run then passes each playback to Update, which moves, fades and
 * ends it and starts, adjusts or stops its channel. Playbacks are timed by Now, which stands still
 * while the window has no focus. One that is over leaves the list after its next Update.
 */
#include "engine/sound/sound_player.h"

#include "engine/core/content.h"
#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/device/app_focus.h"
#include "engine/loop/guard.h"
#include "engine/loop/per_loop.h"
#include "engine/loop/time.h"
#include "engine/sound/sound_clip.h"
#include "engine/sound/sound_device.h"
#include "engine/sound/sound_listener.h"

#include <cmath>
#include <limits>
#include <random>

static constexpr float orphanFade = 0.3f;    // for loops whose object is gone
static constexpr double unloadInterval = 10; // seconds

DESCRIBE(SoundItem)
{
    FIELDS(clips, volume, loop, rise, cooldown, detune, maxDistance, hushes);
}

// A fade can be made faster by a later call but not slower: after Stop(0.5f), Stop(2) leaves it at
// 2 per second. That also makes it harmless for Update to call this every frame.
void Playback::Stop(float fade)
{
    if (fade <= 0)
        over = true;
    else
        fadePerSecond = std::max(fadePerSecond, 1 / fade);
}

// Update repeats this each frame for the same playback, so a set is kept: a plain count would grow
// with every call.
void SoundPlayer::Hush::Want(const Object& by, bool isHushed)
{
    if (isHushed)
        wantedBy.insert(&by);
    else
        wantedBy.erase(&by);
}

SoundPlayer& SoundPlayer::Current()
{
    return PerLoop<SoundPlayer, Phase::Draw>();
}

// Each start begins with another piece.
SoundPlayer::SoundPlayer() : random(int(std::random_device()()))
{
    for (const std::string& file : Content::List("sounds", ".json"))
        RunGuarded("reading sounds", [&] { ReadItems(file); });
}

SoundPlayer::~SoundPlayer()
{
    // A channel is taken until it is stopped, so a loop would otherwise keep its channel after the
    // player is gone.
    for (const Ref<Playback>& playback : playbacks)
        if (SoundDevice* device = SoundDevice::Current(); device && playback->channel >= 0)
            device->Stop(playback->channel);
}

void SoundPlayer::ReadItems(const std::string& file)
{
    ValueReader reader;
    const Json content = Content::ReadJson(file);
    for (const auto& [category, members] : content.All())
        for (const auto& [name, json] : members.All())
        {
            // A name counts once across all categories and files; for a second one, try_emplace
            // hands back the first entry with its category.
            auto [item, isNew] = items.try_emplace(name, SoundItem{.name = name, .category = category});
            if (!isNew)
                reader.Problem(json, Format("there is another sound '{0}'", name));
            ClassOf<SoundItem>().ReadFields(&item->second, json, reader);
            if (item->second.clips.empty())
                reader.Problem(json, Format("'{0}' has no clips", name));
        }
}

// The pointer stays good as long as the player: map nodes do not move, and no item is removed.
// Playbacks and lastClips rely on that.
SoundItem* SoundPlayer::Find(std::string_view name)
{
    auto found = items.find(name);
    return found == items.end() ? nullptr : &found->second;
}

Ref<Playback> SoundPlayer::Play(std::string_view name, SceneObject* place, const SoundOptions& options)
{
    const SoundItem* item = Find(name);
    if (!item)
    {
        // A name is warned about the first time only, even if it is asked for every frame.
        if (unknownNames.emplace(name).second)
            Log::Warning(Format("There is no sound '{0}'", name));
        return nullptr;
    }

    // FindSame compares the item, volume, beginning and place, so these are set first. Clip and
    // speed wait until after it, so that a request that is not played uses up no random choice.
    Ref<Playback> playback = New<Playback>();
    playback->item = item;
    playback->volume = options.volume;
    playback->startTime = options.startTime;
    playback->begins = Now() + options.delay;
    playback->place = place;
    if (Playback* same = FindSame(*playback))
        return same;

    playback->clip = ChooseClip(*item);
    playback->speed = item->detune > 0 ? random.Float(1 - item->detune, 1 + item->detune) : 1;
    // A clip of 10 seconds begun at 4 has 6 left, which last 5 at speed 1.2.
    const double length = playback->clip ? (playback->clip->Length() - options.startTime) / playback->speed : 0;
    playback->ends = item->loop ? std::numeric_limits<double>::infinity() : playback->begins + length;
    playbacks.push_back(playback);
    return playback;
}

// The item itself within its cooldown. At one moment also another one with the same clips: the louder of the two is
// heard.
Playback* SoundPlayer::FindSame(const Playback& wanted)
{
    static constexpr double moment = 0.05;
    auto loudness = [this](const Playback& playback)
    { return playback.item->volume * playback.volume * CategoryVolume(playback.item->category); };
    for (const Ref<Playback>& other : playbacks)
    {
        // Either of the two may be the later one, since a delay puts the beginning in the future.
        const double apart = std::abs(other->begins - wanted.begins);
        if (other->over || other->fadePerSecond > 0)
            continue;
        // With a cooldown of 0.2, a request 0.1 seconds apart gets the playback that is there,
        // even if it has another place.
        if (other->item == wanted.item && apart < wanted.item->cooldown)
            return other.Get();
        if (other->item == wanted.item || other->item->clips != wanted.item->clips || wanted.item->loop ||
            apart >= moment || other->place.Raw() != wanted.place.Raw())
            continue;
        if (loudness(*other) >= loudness(wanted))
            return other.Get();
        // The quieter one gives way, and the search goes on: a further playback may still be
        // louder than the wanted one.
        other->Stop();
    }
    return nullptr;
}

const SoundClip* SoundPlayer::ChooseClip(const SoundItem& item)
{
    const int count = int(item.clips.size());
    if (count == 0)
        return nullptr;
    // The step is added to the last index and wrapped: after clip 2 of three, a step of 1 or 2
    // gives 0 or 1, not 2 again. Only the first choice may step by 0.
    auto [last, isFirst] = lastClips.try_emplace(&item, 0);
    last->second = (last->second + random.Int(isFirst ? 0 : 1, count)) % count;
    return SoundClip::Find(item.clips[last->second]);
}

double SoundPlayer::Now() const
{
    return Time::Unscaled() - away;
}

void SoundPlayer::Run()
{
    if (!AppFocus::HasFocus())
    {
        // What is added here is taken off again in Now, so delays, fades and ends wait for the
        // focus to return.
        away += Time::UnscaledDelta();
        return;
    }
    // A category takes one second to fall silent and one to come back when nobody wants it hushed.
    for (auto& [category, hush] : hushed)
        hush.level =
            std::clamp(hush.level + Time::UnscaledDelta() * (hush.wantedBy.empty() ? 1.0f : -1.0f), 0.0f, 1.0f);
    // By index, because LeadOver appends to the list during the loop, which would invalidate
    // iterators. The appended playback is still updated in this pass.
    for (size_t i = 0; i < playbacks.size(); ++i)
        Update(*playbacks[i]);
    // Only after the updates, in which a playback that is over gives back its channel and
    // withdraws its hush; the set in Hush holds plain pointers that must not outlive it.
    std::erase_if(playbacks, [](const Ref<Playback>& playback) { return playback->over; });
    UnloadWhatWasPlayed();
}

// A minute of music is 10 MB.
void SoundPlayer::UnloadWhatWasPlayed()
{
    if (Time::Unscaled() - lastUnload < unloadInterval)
        return;
    lastUnload = Time::Unscaled();
    // The interval is also the limit for length: clips of up to 10 seconds stay loaded.
    for (const Ref<Playback>& playback : playbacks)
        if (playback->clip && playback->clip->Length() > unloadInterval)
            playback->clip->Unload();
}

// The piece is over: it fades out, and the next one begins in its place.
void SoundPlayer::LeadOver(Playback& playback)
{
    const Ref<Playback> last = New<Playback>();
    last->item = playback.item;
    last->clip = playback.clip;
    last->volume = playback.volume;
    last->begins = playback.begins;
    last->ends = playback.ends;
    last->place = playback.place;
    // The old sound moves with its channel to the new object, while callers keep their playback.
    // With no channel and begun cleared, Update starts the next clip further down in the same
    // call.
    last->channel = std::exchange(playback.channel, -1);
    last->begun = std::exchange(playback.begun, false);
    last->Stop(std::max(playback.item->rise, 1.0f));
    playbacks.push_back(last);
    playback.clip = ChooseClip(*playback.item);
    playback.begins = Now();
    playback.startTime = 0;
}

void SoundPlayer::Update(Playback& playback)
{
    // The device repeats a loop only if it has a single clip; with several, LeadOver changes them
    // here.
    const bool hasOthers = playback.item->loop && playback.item->clips.size() > 1;
    if (hasOthers && playback.IsPlaying() && playback.clip &&
        Now() >= playback.begins + playback.clip->Length() - playback.startTime)
        LeadOver(playback);
    // A place that is gone tests false but keeps its raw pointer. Its loops fade out, while other
    // sounds finish at the last known position.
    if (playback.place)
        playback.position = playback.place->Position();
    else if (playback.place.Raw() && playback.item->loop)
        playback.Stop(orphanFade);
    // Loops have an infinite end, so only a fade or Stop finishes them.
    playback.level -= playback.fadePerSecond * Time::UnscaledDelta();
    // A short sound is remembered until its cooldown is over.
    playback.over |= playback.level <= 0 || Now() >= std::max(playback.ends, playback.begins + playback.item->cooldown);
    if (const SoundItem& item = *playback.item; !item.hushes.empty())
        hushed[item.hushes].Want(playback, !playback.over && CategoryVolume(item.category) > 0);

    SoundDevice* device = SoundDevice::Current();
    // Returning before begun is set lets a sound wait for its delay, or for a device to appear.
    if (!device || Now() < playback.begins)
        return;
    const glm::vec2 volume = Volume(playback);
    if (playback.channel >= 0 && playback.over)
        device->Stop(playback.channel);
    else if (playback.channel >= 0)
        device->SetVolume(playback.channel, volume.x, volume.y);
    else if (!playback.begun && !playback.over && playback.clip)
        playback.channel = device->Start(*playback.clip, playback.startTime, playback.item->loop && !hasOthers,
                                         volume.x, volume.y, playback.speed);
    // Set even if no channel was free: the sound then stays silent and does not come in late.
    playback.begun = true;
}

glm::vec2 SoundPlayer::Volume(const Playback& playback) const
{
    const SoundItem& item = *playback.item;
    const float own = std::clamp(item.volume * playback.volume, 0.0f, 1.0f);
    const double age = Now() - playback.begins;
    // With a rise of 2 seconds, a sound is at a quarter after half a second.
    const float risen = item.rise > 0 ? float(std::clamp(age / item.rise, 0.0, 1.0)) : 1;
    const auto hush = hushed.find(item.category);
    const float heard = hush == hushed.end() ? 1 : hush->second.level;
    const float volume = own * risen * heard * std::clamp(CategoryVolume(item.category), 0.0f, 1.0f) * playback.level;
    if (!playback.place.Raw() || item.maxDistance <= 0)
        return {volume, volume};
    // Without a listener, placed sounds are silent; the others have returned above.
    const SoundListener* listener = SoundListener::Current();
    return listener ? volume * listener->Volumes(playback.position, item.maxDistance) : glm::vec2(0);
}

float SoundPlayer::CategoryVolume(std::string_view category) const
{
    auto found = categoryVolumes.find(category);
    return found == categoryVolumes.end() ? 1 : found->second;
}
