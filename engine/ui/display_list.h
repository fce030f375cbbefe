#pragma once

#include "engine/ui/rect.h"

// What a canvas shows at this moment, the farthest first. For drawing it and for touching it.
class DisplayList
{
public:
    struct Item
    {
        const Graphic* graphic;
        const Rect* rect;
        Area area;       // in the object's own space
        float alpha;     // of the groups it stands in
        bool blocksTaps; // so do they
        int clip;        // its place among the clips
    };

    void Collect(const Canvas& canvas);

    const std::vector<Item>& Graphics() const { return graphics; }
    bool IsClipped(const Item& shown) const { return shown.clip != 0; }
    const Area& ClipOf(const Item& shown) const { return clips[shown.clip]; } // on the canvas,
    glm::mat4 ToCanvas(const Rect& rect) const;                               // where this leads its points
    bool IsClippedAt(const Item& shown, glm::vec2 point) const;               // in the object's own space

private:
    struct Group
    {
        float alpha = 1;
        bool blocksTaps = true;
        int clip = 0;
    };
    struct SubCanvas
    {
        int order;
        const Rect* rect;
        Group group;
    };
    void Collect(const Rect& rect, Group group);

    std::vector<Item> graphics;
    std::vector<SubCanvas> subCanvases; // what comes over the rest
    std::vector<Area> clips;            // in the canvas's own space; the first is none
    glm::mat4 worldToCanvas{1};
};
