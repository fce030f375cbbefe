/*
 * Stores health as a starting value and two times, between which GetCurrentHealth interpolates, so
 * healing needs no updates. SetHealth writes all three and makes UpdateStatus report anew.
 * UpdateStatus has to be called again and again, as it passes changes on to OnHealthUpdated.
 * CapoService prices the healing of several capos and then sets each to full.
 */
#include "game/records/capo.h"

#include "game/family/people/capo_service.h"
#include "game/framework/services/service.h"
#include "game/state/currency_service.h"
#include "game/state/first_gifts.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"

#include <cmath>

// Health is worked out from the clock when somebody asks. It rises evenly from where it was set to the full.

static std::int64_t Now()
{
    return Service::Get<TimeService>().TimeUTC().ticks;
}

static constexpr float badlyWounded = 0.5f; // below this part of his health

// A capo without any health to lose is healthy.
static double Share(double health, double max)
{
    return max > 0 ? std::min(health, max) / max : 1;
}

double Capo::GetMaxHealth(int nextLevel) const
{
    if (!characterDataId.empty())
        return MaxHP();
    // The argument is added to his level, so 1 asks for the next one.
    const CapoSettings& settings = Service::Get<CapoService>().Settings();
    return settings.GetMaxHealth(nextLevel + Level, CardRarity()) * HealthMultiplier * ProgressionMultiplier;
}

void Capo::SetHealth(double currentHealth)
{
    lastHealth = currentHealth;
    lastHealthSetTime = Now();
    // Makes the next UpdateStatus report even an unchanged share. A debug health left in place
    // would hide the new value.
    lastHealthEventSent = -1;
    debugHealth.reset();

    float share = std::max(0.f, float(Share(lastHealth, GetMaxHealth())));
    if (share < badlyWounded)
        FirstGifts::Take(FTUEFlags::hasBeenWounded);
    double seconds = Service::Get<CapoService>().Settings().GetHealthRegenTime(share, Level);
    // Fractions of a second are dropped: 90.7 becomes 90.
    regenEndTime = lastHealthSetTime + std::int64_t(seconds) * TimeSpan::ticksPerSecond;
}

double Capo::GetCurrentHealth() const
{
    if (debugHealth)
        return *debugHealth;
    const float max = MaxHP();
    const std::int64_t now = Now();
    if (now >= regenEndTime)
        return max;
    // Set to 20 of 100 with 600 seconds to heal, he has regained a quarter of the missing 80 after
    // 150 seconds and stands at 40. The clamp keeps him at 20 if the clock falls behind the time
    // of setting.
    double passed = double(now - lastHealthSetTime) / double(regenEndTime - lastHealthSetTime);
    return std::min(std::lerp(float(lastHealth), max, float(std::clamp(passed, 0.0, 1.0))), max);
}

double Capo::GetCurrentHealthNormalised() const
{
    return Share(GetCurrentHealth(), MaxHP());
}

std::int64_t Capo::GetTicksUntilHealed() const
{
    return std::max<std::int64_t>(0, regenEndTime - Now());
}

void Capo::UpdateStatus()
{
    const bool isHealthy = lastHealthEventSent == 1 && !debugHealth && Now() >= regenEndTime;
    if (isHealthy) // as nearly everybody is, in each frame
        return;
    double health = GetCurrentHealthNormalised();
    // exchange stores the new share and returns the old one, so listeners hear only of changes.
    // Once 1 is told, the shortcut above holds.
    if (std::exchange(lastHealthEventSent, health) != health)
        OnHealthUpdated(float(health));
}

double CapoService::GetHealCost(const std::vector<CapoRef>& capos) const
{
    double cost = 0;
    for (const CapoRef& capo : capos)
        if (capo->GetCurrentHealthNormalised() < 1)
            cost += settings->GetCapoHealCost(*capo);
    // Rounded once for the sum: 1.2 and 1.3 make 3, not 4.
    return std::ceil(cost);
}

bool CapoService::Heal(const std::vector<CapoRef>& capos, const std::string& what)
{
    const double cost = GetHealCost(capos);
    // Before the gift, so that free healing isn't used up when there is nothing to heal.
    if (cost <= 0)
        return false;
    if (FirstGifts::IsFree(FTUEFlags::freeHealing))
        FirstGifts::Take(FTUEFlags::freeHealing);
    else if (!Service::Get<CurrencyService>().Spend(CurrencyTypes::Hard, cost, what))
        return false;
    for (const CapoRef& capo : capos)
        capo->SetHealth(capo->GetMaxHealth());
    SaveGameService::SaveGame();
    return true;
}
