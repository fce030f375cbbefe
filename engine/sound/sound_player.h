#pragma once

#include "engine/core/random.h"
#include "engine/sound/sound.h"

#include <map>
#include <set>

// All that plays in the running frame loop. It keeps time itself; the device, if there is one, makes it heard.
class SoundPlayer final : public Object
{
public:
    static SoundPlayer& Current();
    SoundPlayer();
    ~SoundPlayer() override;

    SoundItem* Find(std::string_view name);
    Ref<Playback> Play(std::string_view name, SceneObject* place, const SoundOptions& options);
    float CategoryVolume(std::string_view category) const;
    void Run();         // once a frame
    double Now() const; // in seconds that the player was here: what begins while he is away waits for him

    std::vector<Ref<Playback>> playbacks; // those that fade out too
    std::map<std::string, float, std::less<>> categoryVolumes;
    struct Hush
    {
        std::set<const Object*> wantedBy;
        float level = 1; // that is still heard

        void Want(const Object& by, bool isHushed);
    };
    std::map<std::string, Hush, std::less<>> hushed; // categories

private:
    void ReadItems(const std::string& file);
    const SoundClip* ChooseClip(const SoundItem& item);
    Playback* FindSame(const Playback& wanted);
    void LeadOver(Playback& playback);
    void Update(Playback& playback);
    void UnloadWhatWasPlayed();
    glm::vec2 Volume(const Playback& playback) const;

    std::map<std::string, SoundItem, std::less<>> items;
    std::map<const SoundItem*, int> lastClips;
    std::set<std::string, std::less<>> unknownNames;
    double lastUnload = 0;
    double away = 0; // seconds
    Random random;   // its own: what is heard must not change what the game draws
};
