#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/flags.h"
#include "engine/loop/task.h"
#include "engine/scene/component.h"
#include "game/framework/helpers/generic_mapping.h"
#include "game/records/currency_types.h"
#include "game/ui/texts/loc_struct.h"

class CanvasGroup;

// The parts of the HUD. A panel that asks for IGNORE leaves the HUD as it is.
ENUM(HUDElements, NONE = 0, Currency = 1, Settings = 2, CityOverview = 4, Mansion = 8, Shootout = 16,
     Shootout_Demo = 32, Missions = 64, Navigation = 128, IGNORE = 256);
FLAGS(HUDElements);

// A currency on the HUD, and whether its button to buy more may be used.
using HUDCurrencyState = GenericMapping<CurrencyTypes, bool>;

// The HUD as panels and services see it. "PNL_HUD" stands behind it.
class IHud
{
public:
    virtual ~IHud() = default;
    virtual void SetHeaderObjectEnabled(HUDElements shown) = 0;
    virtual bool IsHUDElementVisible(HUDElements all) const = 0;
    virtual void ShowCurrency(const std::vector<HUDCurrencyState>& counters) = 0; // these, in this order
    virtual void SetCurrency(CurrencyTypes currency, double balance) = 0;
};

// A part of the HUD, which comes and goes with its group.
class HUD_Element : public Component
{
public:
    static void Describe(Class<HUD_Element>& c);

    virtual void Init() {} // once, before anything of the HUD is seen
    virtual void Show() {} // each time that the HUD is asked for it, also when it is there already

    void SetVisible(bool on); // it fades as windows do; for fingers it comes and goes at once

private:
    Task<> Fade(CanvasGroup& group, float goal);

    Task<> fading;
};

// A short message to the player, which comes and goes without being asked.
struct TextNotificationData
{
    LocID locId;
    LocSubstring SubString; // for the text's "[0]"
    float Duration = 3;     // seconds
};
