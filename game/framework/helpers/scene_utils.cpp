#include "game/framework/helpers/scene_utils.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/loop/time.h"
#include "engine/loop/waits.h"
#include "engine/ui/picture_index.h"

Task<> UvUtils::PausableTimerLoop(float time, Callback<void(float)> onRepeat, Callback<void()> onFinish,
                                  Callback<bool()> paused, Callback<bool()> cancel, bool countDown)
{
    float timer = 0;
    for (; !cancel(); co_await NextFrame())
    {
        // The continue still passes through the co_await, so a paused timer waits a frame and asks
        // cancel again.
        if (paused())
            continue;
        timer += Time::Delta();
        if (timer >= time)
        {
            onFinish();
            co_return;
        }
        // With a time of 2 and 0.5 elapsed this tells 0.25, or 0.75 when counting down. The frame
        // that reaches the time calls onFinish alone.
        onRepeat(countDown ? 1 - timer / time : timer / time);
    }
}

Task<std::string> AssetLoadingUtilities::LoadSpriteAsync(std::string key)
{
    // The key is a parameter by value because it is still read after this wait.
    co_await NextFrame();
    if (PictureIndex::Find(key))
        co_return key;
    Log::Warning(Format("Unable to find icon at address {0}! Returning null...", key));
    co_return "S_Icn_Capo_Rare_001";
}

void CanvasGroupExtension::SetCanvasGroupActive(const Ref<CanvasGroup>& _canvasGroup, bool _active)
{
    if (_canvasGroup)
        _canvasGroup->SetActive(_active);
    else
        Log::Error("Trying to set active state of a canvas group that is unassigned!");
}
