#pragma once

#include "game/records/loc_id.h"
#include "game/ui/panels/ui_panel.h"

class Image;
class UILocLabelBase;

// Covers the screen while the services start, and tells what they do and how far they are.
class PNL_Splash : public UIPanel
{
public:
    static void Describe(Class<PNL_Splash>& c);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    Ref<Image> loadingBar;
    float barSeconds = 1; // that it takes at least from one end to the other
    Ref<UILocLabelBase> loadingMessageText;
    LocID defaultLoadingText; // the label's own, for when no service has anything to say
};
