#pragma once

#include "game/ui/panels/ui_panel.h"

class Image;

// Covers the screen while the player must not interrupt something, above all a purchase. It goes by itself.
class UILoadingOverlay : public UIPanel
{
public:
    static void Describe(Class<UILoadingOverlay>& c);

    // Stays until this Task or AsyncResult has ended, well or not, and so many seconds more; longer when it covers
    // something else as well.
    template <class Result>
    static void ShowLoadingOverlay(Result result, float _additionalWait = 0, bool _IsTransparent = true)
    {
        Open(_IsTransparent).CloseAfter(EndOf(std::move(result)), _additionalWait).Forget();
    }

private:
    template <class Result>
    static Task<> EndOf(Result result)
    {
        co_await result;
    }
    static UILoadingOverlay& Open(bool transparent);
    Task<> CloseAfter(Task<> end, float additionalWait);

    float hiddenAlpha = 1;
    float overlayAlpha = 0.6f;
    Ref<Image> backgroundImage;
    int awaitingResultsCount = 0;
};
