#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"

// "Popups/Survey": invites to a survey on the web, and pays a case for opening it, once.
class PNL_SurveyPopup : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_SurveyPopup>& c);

    void UI_BtnOpenSurvey();

    std::string surveyUrl;
};
