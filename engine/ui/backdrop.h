#pragma once

#include "engine/scene/component.h"

// Keeps its object so large that it just covers its parent's rectangle, whatever the shape of the screen: for pictures,
// with all that moves in them.
//     "rect": { "size": [2400, 1080] }, "Image": { "picture": "splash" }, "Backdrop": {}
class Backdrop : public Component
{
public:
    static void Describe(Class<Backdrop>& c);

protected:
    void OnEnable() override { Cover(); }
    void OnLateUpdate() override { Cover(); }

private:
    void Cover();
};
