#pragma once

#include "game/ui/texts/ui_loc_label_base.h"

// A web address that may differ from language to language, for a button to open.
class LocalisedURLOpener : public UILocLabelBase
{
public:
    static void Describe(Class<LocalisedURLOpener>& c);

    void OpenURL();

protected:
    void SetTextContent(const LocLabelText&) override {}

private:
    std::string fallbackUrlToOpen; // where the language has none
};
