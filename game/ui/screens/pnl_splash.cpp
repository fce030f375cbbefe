/*
 * Moves a loading bar and a message in each frame by what ServiceProvider reports, and falls back
 * to the label's first text when there is no message.
 */
#include "game/ui/screens/pnl_splash.h"

#include "engine/core/value_types.h"
#include "engine/loop/time.h"
#include "engine/ui/image.h"
#include "game/framework/services/service_provider.h"
#include "game/ui/texts/loc_manager.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(PNL_Splash)
{
    c.Extends<UIPanel>();
    c.Field("loadingBar", &PNL_Splash::loadingBar);
    c.Field("barSeconds", &PNL_Splash::barSeconds);
    c.Field("loadingMessageText", &PNL_Splash::loadingMessageText);
}

void PNL_Splash::OnCreate()
{
    if (loadingMessageText)
        defaultLoadingText = loadingMessageText->AssignedLocID();
}

void PNL_Splash::OnUpdate()
{
    // With barSeconds 2, a frame of 0.1 s takes the bar from 0.40 to 0.45, or just to 0.42 if no
    // more is loaded.
    if (loadingBar)
        loadingBar->SetFill(
            std::min(loadingBar->Fill() + Time::UnscaledDelta() / barSeconds, ServiceProvider::PercentLoaded()));
    if (!loadingMessageText)
        return;
    std::string message = ServiceProvider::LoadingServicesMessage();
    if (message.find_first_not_of(" \t\r\n") == std::string::npos)
        loadingMessageText->SetAssignedLocID(defaultLoadingText);
    else
        loadingMessageText->SetTextDirectly(LocManager::TranslateMessage(message));
}
