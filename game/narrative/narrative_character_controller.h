#pragma once

#include "engine/scene/component.h"
#include "engine/scene/tween.h"

class Image;
class Rect;

// A place for somebody in a conversation. Whoever speaks is lit and larger.
class NarrativeCharacterController : public Component
{
public:
    static void Describe(Class<NarrativeCharacterController>& c);

    void Show(const std::string& characterId);
    void Hide();
    const std::string& NarrativeCharacterId() const { return characterId; } // empty: the place is free

    void SlideIn(glm::vec2 from, float seconds);
    void SlideOut(glm::vec2 to, float seconds); // then somebody hides him
    void SetBrightness(float target, float seconds);
    void SetSpeaker(bool speaks, float seconds);

private:
    Rect& GetRect() const;

    Ref<Image> Portrait;

    std::string characterId;
    std::optional<glm::vec2> home; // where he stands
    Tween slide;
    Tween brightness;
    Tween size;
};
