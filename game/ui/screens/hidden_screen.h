#pragma once

#include "engine/scene/component.h"

// A list for developers that lies over everything, and that no player finds by chance: taps on the left and on the
// right half of the screen in a secret order, quickly one after the other, and the last finger stays for three seconds.
// Whoever has something to show extends it, and stands in content/templates/framework/framework.json.
class HiddenScreen : public Component
{
public:
    static void Describe(Class<HiddenScreen>& c);

    void Open(); // without the taps
    bool IsOpen() const { return bool(screen); }
    void Close();

protected:
    virtual std::vector<std::string> Rows() const = 0; // asked in each frame while it is open

    void OnUpdate() override;
    void OnDisable() override { Close(); }

private:
    bool IsGestureDone();
    void ShowRows();

    std::string gesture; // "LRRLLRLR"
    size_t matchedTaps = 0;
    double lastTap = 0;
    Ref<SceneObject> screen; // while it is open
    std::vector<std::string> shownRows;
};
