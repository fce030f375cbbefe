#pragma once

#include "engine/scene/component.h"

// A portrait on the image beside it. Until whole cards are drawn in advance it is the plain picture.
class UI_RuntimeUIAtlasImage : public Component
{
public:
    static void Describe(Class<UI_RuntimeUIAtlasImage>& c);

    void Init(const std::string& address); // an unknown one changes nothing
    void SetGreyscale(float amount);

    bool IgnoreOwned = false; // it keeps its colours when its icon is greyed out
};
