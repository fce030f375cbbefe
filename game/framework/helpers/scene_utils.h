#pragma once

#include "engine/core/callback.h"
#include "engine/loop/task.h"
#include "engine/scene/templates.h"
#include "engine/ui/canvas_group.h"
#include "game/framework/helpers/game_exception.h"

#include <string>

namespace UvUtils
{
// Grows or shrinks a list of instances until this many are shown; onInit then gets each of them. New ones are copies
// of the given template, or else of the last instance, beside it. The rest is hidden and stays in the list, or goes.
template <class T>
void SetInstanceGroupToCount(std::vector<Ref<T>>& instances, int numRequired,
                             const std::type_identity_t<Callback<void(T&)>>& onInit = {},
                             const std::type_identity_t<Ref<T>>& source = {}, SceneObject* parent = nullptr,
                             bool destroyExcess = false)
{
    if (instances.empty() && numRequired > 0 && !(source && parent))
        throw GameException("An empty list of instances can't grow without a template and a parent.");

    for (int i = 0; i < numRequired; ++i)
    {
        if (i == int(instances.size()))
        {
            const Ref<T> original = source ? source : instances.back();
            SceneObject* place = parent ? parent : instances.back()->GetObject().Parent();
            instances.push_back(&Instantiate(original, place));
        }
        instances[i]->GetObject().SetActive(true);
        onInit(*instances[i]);
    }

    for (size_t i = std::max(numRequired, 0); i < instances.size(); ++i)
    {
        if (destroyExcess)
            instances[i]->GetObject().Destroy();
        else
            instances[i]->GetObject().SetActive(false);
    }
    if (destroyExcess)
        instances.resize(std::min(instances.size(), size_t(std::max(numRequired, 0))));
}

// Calls onRepeat once a frame with how much of the time is over, from 0 to 1, or how much is left when counting down,
// and onFinish at the end. It stands still while paused says so, and ends without a word when cancel does.
Task<> PausableTimerLoop(float time, Callback<void(float)> onRepeat, Callback<void()> onFinish, Callback<bool()> paused,
                         Callback<bool()> cancel = {}, bool countDown = false);
} // namespace UvUtils

namespace AssetLoadingUtilities
{
// The name of the picture at this address, for Image::SetPicture, in a later frame. Where there is none, a face stands
// in for it, with a warning. Nothing has to be released.
Task<std::string> LoadSpriteAsync(std::string key);
} // namespace AssetLoadingUtilities

namespace CanvasGroupExtension
{
// Shows a part of a screen and lets it be pressed, or neither. A part that no template has set is an error in the log.
void SetCanvasGroupActive(const Ref<CanvasGroup>& _canvasGroup, bool _active);
inline bool IsCanvasGroupActive(const CanvasGroup& _canvasGroup)
{
    return _canvasGroup.alpha > 0;
}
} // namespace CanvasGroupExtension
