#pragma once

#include "engine/scene/scene_object.h"

#include <algorithm>

// The arrows of a window that lead to the next thing of its kind, and back. They are there while they lead somewhere.
class NeighbourArrows : public Component
{
public:
    static void Describe(Class<NeighbourArrows>& c);

    // The nearest one in a direction that can be chosen, round and round; null when there is no other.
    template <class T, class Chosen, class F>
    static T* Next(const std::vector<Ref<T>>& all, const Chosen& chosen, int direction, F canBeChosen)
    {
        const auto from = std::ranges::find(all, chosen);
        if (from == all.end())
            return nullptr;
        const int count = int(all.size());
        const int step = direction < 0 ? count - 1 : 1;
        for (int i = int(from - all.begin()), left = count - 1; left > 0; --left)
        {
            i = (i + step) % count;
            if (canBeChosen(*all[size_t(i)]))
                return all[size_t(i)].Get();
        }
        return nullptr;
    }

protected:
    virtual bool LeadSomewhere() const = 0;
    void OnUpdate() override;

private:
    std::vector<Ref<SceneObject>> arrows;
};
