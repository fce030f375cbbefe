/*
 * Shows one character at a place in the conversation, and slides, lights and scales him by tweens.
 * Show goes through Hide first, so each newcomer starts at home, at full brightness and normal
 * size. Hide also records home the first time, so a slide needs a Show or Hide before it. The
 * three tweens are kept apart and can run at the same time.
 */
#include "game/narrative/narrative_character_controller.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/scene/settings_assets.h"
#include "engine/ui/image.h"
#include "engine/ui/picture_index.h"
#include "game/narrative/narrative_databases.h"

DESCRIBE(NarrativeCharacterController)
{
    c.Extends<Component>();
    FIELDS(Portrait);
}

Rect& NarrativeCharacterController::GetRect() const
{
    return GetObject().Need<Rect>();
}

// Some have been drawn once more for this.
static std::string LargeFace(const std::string& portrait)
{
    // The large picture is used only if the index has it; otherwise the ordinary one stays.
    const std::string large = portrait + "_Large";
    return PictureIndex::Find(large) ? large : portrait;
}

void NarrativeCharacterController::Show(const std::string& newId)
{
    // For the same character nothing is reset, so his running tweens and his pose go on.
    if (newId == characterId)
        return;
    // This has to come before the id is set, because Hide clears it.
    Hide();
    characterId = newId;
    const auto character = SettingsAssets::Get<NarrativeActorDatabase>()->GetCharacterData(newId);
    // For an unknown id the portrait is off, but the place still counts as taken.
    Portrait->GetObject().SetActive(character && !character->portraitAddress.empty());
    if (character)
        Portrait->SetPicture(LargeFace(character->portraitAddress));
    GetObject().SetActive(true);
}

void NarrativeCharacterController::Hide()
{
    // Killed first, or a tween still running would move him again after the reset.
    for (Tween* tween : {&slide, &brightness, &size})
        tween->Kill();
    // Read only once: on later calls he may be halfway through a slide.
    if (!home)
        home = GetRect().Offset();
    GetRect().SetOffset(*home);
    GetObject().SetLocalScale(glm::vec3(1));
    Portrait->color = glm::vec4(1);
    Portrait->SetPicture("");
    characterId.clear();
    GetObject().SetActive(false);
}

void NarrativeCharacterController::SlideIn(glm::vec2 from, float seconds)
{
    // from is relative to home: with (-300, 0) he starts 300 to the left and comes back to it.
    GetRect().SetOffset(*home + from);
    slide = Tweens::To(GetRect(), &Rect::Offset, &Rect::SetOffset, *home, seconds).SetEase(Easing::OutCubic).Start();
}

void NarrativeCharacterController::SlideOut(glm::vec2 to, float seconds)
{
    // The id stays when he has gone, so the place isn't free until Hide.
    slide =
        Tweens::To(GetRect(), &Rect::Offset, &Rect::SetOffset, *home + to, seconds).SetEase(Easing::InCubic).Start();
}

void NarrativeCharacterController::SetBrightness(float target, float seconds)
{
    // Otherwise the old tween and the new one would both write the colour.
    brightness.Kill();
    brightness = Tweens::To(*Portrait, &Image::color, glm::vec4(glm::vec3(target), 1), seconds).Start();
}

void NarrativeCharacterController::SetSpeaker(bool speaks, float seconds)
{
    size.Kill();
    size = Tweens::Scale(GetObject(), glm::vec3(speaks ? 1.1f : 1), seconds).Start();
}
