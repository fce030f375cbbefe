#pragma once

#include "engine/ui/picture.h"

#include <deque>
#include <map>
#include <vector>

// All pictures by name: NAME.png in the folder, read when first asked for. Small ones are packed into an atlas.
class Pictures
{
public:
    enum class Packing
    {
        Shared,
        None // whoever draws them once: they go with this object
    };
    explicit Pictures(std::filesystem::path folder, Packing packing = Packing::Shared);

    const std::filesystem::path& Folder() const { return folder; }

    PictureRef Find(std::string_view name); // a magenta checkerboard, and a warning, where there is none

    // Names one that somebody will soon need. ReadNext reads one of them, once a frame, so that nobody waits for all.
    static void ReadAhead(std::string name) { ahead.push_back(std::move(name)); }
    void ReadNext();

    // Elsewhere others are seen: the atlas begins anew with whatever is asked for from now on.
    void BeginAnew();

    // Once a frame: frees large pictures that nobody has asked for in a while.
    void FreeUnused();

    const std::vector<std::shared_ptr<Sheet>>& AtlasSheets() const { return sheets; }

private:
    struct Loaded
    {
        std::shared_ptr<Picture> picture;
        int lastAsked = 0; // in which frame
    };

    std::shared_ptr<Picture> Load(std::string_view name);
    std::shared_ptr<Picture> Pack(Pixels pixels);
    glm::ivec2 Reserve(glm::ivec2 size);

    static inline std::deque<std::string> ahead;

    std::filesystem::path folder;
    Packing packing;
    std::map<std::string, Loaded, std::less<>> pictures;
    int frame = 0;
    std::vector<std::shared_ptr<Sheet>> sheets;
    glm::ivec2 pen{0}; // where the next picture goes on the last sheet
    int rowHeight = 0;
};
