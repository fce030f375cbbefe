/*
 * Pays a gold briefcase and opens the survey in the browser at the first press of the button, with
 * a flag in the save to remember it.
 */
#include "game/hud/panels/pnl_survey_popup.h"

#include "engine/core/value_types.h"
#include "engine/device/web_browser.h"
#include "game/family/rewards/reward_bundles.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/services/service.h"
#include "game/state/save_game_service.h"

DESCRIBE(PNL_SurveyPopup)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(surveyUrl);
    c.Operation("UI_BtnOpenSurvey", &PNL_SurveyPopup::UI_BtnOpenSurvey);
}

void PNL_SurveyPopup::UI_BtnOpenSurvey()
{
    // The flag is set before the reward is paid. Later presses neither pay nor open the page
    // again.
    if (std::exchange(SaveGameService::SaveData().surveyDone_1_5_0, true)) // a second fast tap
        return;
    Service::Get<RewardService>().Pay(RewardBundles::Cases(EBriefcaseType::Gold), {.name = "Survey"});
    UI_ClosePopup_Confirm();
    WebBrowser::Open(surveyUrl);
}
