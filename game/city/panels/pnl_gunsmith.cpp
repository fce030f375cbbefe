#include "game/city/city_overview_service.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

// "City/Gunsmith": what he has to say to a visitor.
class PNL_GunSmith : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_GunSmith>& c);

    void UI_CloseClicked() { cityService->ClearCameraFocus(); } // which leaves his house, and with it this panel

private:
    static inline CityOverviewService* cityService = nullptr;
};

DESCRIBE(PNL_GunSmith)
{
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.City");
    c.Inject(&cityService);
    c.Operation("UI_CloseClicked", &PNL_GunSmith::UI_CloseClicked);
}
