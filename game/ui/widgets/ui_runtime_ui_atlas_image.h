#pragma once

#include "engine/scene/component.h"
#include "engine/ui/picture.h"

// Whoever has drawn the small cards of all that can be collected.
class IPortraits
{
public:
    virtual ~IPortraits() = default;
    // None for what can't be collected, such as a boss.
    virtual PictureRef GetPortrait(const std::string& iconAddress) const = 0;
};

// Shows the small card of something that can be collected on the image beside it; any other icon as it is.
class UI_RuntimeUIAtlasImage : public Component
{
public:
    static void Describe(Class<UI_RuntimeUIAtlasImage>& c);

    void Init(const std::string& address); // an unknown one changes nothing
    void SetGreyscale(float amount);

    bool IgnoreOwned = false; // it keeps its colours when its icon is greyed out
};
