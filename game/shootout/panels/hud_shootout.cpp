/*
 * Shows how a running fight stands, and passes the player's taps on to it. The first
 * AreaChangeEvent of a fight makes a face for each fighter on the player's side and calls Show();
 * later ones change the room text and begin a new maximum for the enemies. Health and perks are
 * read afresh from the fighters on each update, until FightOverEvent destroys the faces. An empty
 * list of faces is the sign that no fight is being shown.
 */
#include "game/shootout/panels/hud_shootout.h"

#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/records/audio_cues.h"
#include "game/shootout/actors/actor_shootout.h"
#include "game/shootout/actors/health_bar.h"
#include "game/shootout/shootout_service.h"
#include "game/state/openings.h"
#include "game/state/time_service.h"
#include "game/ui/lessons.h"
#include "game/ui/motion/tween_animator.h"
#include "game/ui/widgets/ui_icon_element.h"

#include <algorithm>
#include <array>

// A face

DESCRIBE(HUD_Shootout_TeamMemberElement)
{
    using T = HUD_Shootout_TeamMemberElement;
    c.Extends<Component>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(portrait, deadPortrait, healthBar, perkRing, perkAtWork, perkReady, cover, hitTween, perkIcons);
    c.Operation("UI_OnClick_ActivatePerk", &T::UI_OnClick_ActivatePerk);
}

void HUD_Shootout_TeamMemberElement::Init(Actor_Shootout& newFighter)
{
    fighter = &newFighter;
    // Left at its initial 0, a hit that lands before the first update would go unnoticed, because
    // no health would count as a drop.
    shownHealth = fighter->Health().CurrentHealth();
    const Capo& capo = fighter->CapoData();
    portrait->LoadIcon(capo.IconAddress(), capo.CardRarity(), IconDisplayType::Rounded).Forget();
    const std::vector<ActorPerk::PerkInstance>& perks = fighter->Perk().Perks();
    // Runs over the icons, not the perks: an icon without a perk is hidden, and a perk without an
    // icon isn't shown.
    for (size_t i = 0; i < perkIcons.size(); ++i)
    {
        perkIcons[i]->GetObject().SetActive(i < perks.size());
        if (i < perks.size())
            perkIcons[i]->LoadIcon(perks[i].perk->iconAddress, perks[i].perk->rarity).Forget();
    }
}

bool HUD_Shootout_TeamMemberElement::IsPerkReady() const
{
    // The order matters: there is no fighter before Init(), and all later tests go through him.
    return fighter && fighter->Health().IsAlive() && fighter->Perk().IsPerkEquipped() && fighter->Perk().IsPerkReady();
}

void HUD_Shootout_TeamMemberElement::OnUpdate()
{
    if (!fighter)
        return;
    const ActorHealth& health = fighter->Health();
    // Compared before shownHealth is overwritten below. Only a drop plays the tween; healing
    // doesn't.
    if (health.CurrentHealth() < shownHealth)
        hitTween->Play();
    shownHealth = health.CurrentHealth();
    healthBar->SetMaxHealth(health.MaxHealth());
    healthBar->SetHealth(health.CurrentHealth());
    deadPortrait->SetActive(!health.IsAlive());

    const ActorPerk& perk = fighter->Perk();
    const bool isReady = IsPerkReady();
    // A perk may have time left when its owner dies, so death sets this to 0 and empties both
    // rings.
    const float atWork = health.IsAlive() ? perk.NormalisedPerkDurationRemaining() : 0;
    perkAtWork->SetFill(atWork);
    // Only one of the two rings is filled at a time. With 0.3 of the duration left, perkAtWork
    // shows 0.3 and this one 0; later, at a charge of 0.6, this one shows 0.6, and it is full once
    // the perk is ready. A perk that is charged but not ready is dimmed by the next line.
    perkRing->SetFill(!health.IsAlive() || atWork > 0 ? 0 : isReady ? 1 : perk.NormalisedPerkCharge());
    perkRing->color.a = isReady || !perk.IsCharged() ? 1 : 0.4f; // it waits until it would help
    perkReady->SetActive(isReady);

    cover->SetActive(fighter->CombatBrain().IsInCover());
}

void HUD_Shootout_TeamMemberElement::UI_OnClick_ActivatePerk()
{
    // Asked again at the tap, as the fighter may have changed since the last update drew the glow.
    if (IsPerkReady())
        fighter->Perk().UI_TriggerClicked();
    else
        Pointer::Refuse(GetObject());
}

// The strip

static double HealthOf(ShootoutTeam team)
{
    double sum = 0;
    // Health below 0 counts as 0, or one fallen fighter would take from the others: 50 and -20
    // make 50, not 30.
    for (Actor_Shootout* fighter : Service::Get<ShootoutService>().GetAllActorsOnTeam(team))
        sum += std::max(0.0, fighter->Health().CurrentHealth());
    return sum;
}

// Whoever comes in wounded may get up or be healed to more than that.
static void ShowHealth(HealthBar& bar, ShootoutTeam team, double& most)
{
    const double health = HealthOf(team);
    // The maximum belongs to the caller and outlasts this call. If a team starts with 120, is
    // healed to 150 and then falls to 75, its bar is half full.
    most = std::max(most, health);
    bar.SetMaxHealth(most);
    bar.SetHealth(health);
}

static constexpr std::array SPEED_MULTIPLIERS_GAMEPLAY = {1.0f, 1.5f, 2.0f}; // for x1, x2 and x3
static constexpr int CITY_TO_SHOW_SPEED_MULTIPLIER = 4;
static constexpr int CITY_TO_SHOW_AUTO_PERK = 5;

DESCRIBE(HUD_Shootout)
{
    c.Extends<HUD_Element>();
    c.Namespace("Dunmarrow.Shootout");
    FIELDS(playerBar, enemyBar, areaText, teamMemberParent, teamMemberTemplate, speedButton, speedText, autoPerkButton,
           autoPerkOn);
    c.Operation("UI_ToggleShootoutSpeed", &HUD_Shootout::UI_ToggleShootoutSpeed);
    c.Operation("UI_ToggleAutoPerkUsage", &HUD_Shootout::UI_ToggleAutoPerkUsage);
}

void HUD_Shootout::Init()
{
    EventManager::Listen<AreaChangeEvent>({this, &HUD_Shootout::OnAreaChangeEvent});
    EventManager::Listen<FightOverEvent>({this, [this] { Clean(); }});
    EventManager::Listen("ftue_darkenate_perk", {this, &HUD_Shootout::FtueDarkenatePerk});
}

void HUD_Shootout::Show()
{
    // Both buttons must be set before the lines below, which ask whether they are active.
    speedButton->SetActive(Openings::HasReached(CITY_TO_SHOW_SPEED_MULTIPLIER));
    autoPerkButton->SetActive(Openings::HasReached(CITY_TO_SHOW_AUTO_PERK));
    // OnDisable() has put time back to normal, so the kept speed must be applied again, but only
    // for a player who can also change it.
    if (speedButton->IsActive())
        SetShootoutSpeed(currentSpeedMultiplierIndex);
    // Without the button, automatic use is switched off in the service too. With it, the service's
    // own value is written back, which brings the mark on the button into line.
    ToggleAutoPerkUsage(autoPerkButton->IsActive() && Service::Get<ShootoutService>().UsePerksAutomatically);
}

void HUD_Shootout::OnAreaChangeEvent(const AreaChangeEvent& area)
{
    areaText->SetText(Format("{0} / {1}", area.currentAreaIndex, area.maxAreaCount));
    // A new room brings new enemies, so their bar starts from a new maximum. The players' maximum
    // is reset only below, with a new fight.
    enemiesMost = 0;
    // Faces that are still there mean a later room of the same fight. Going on would give
    // everybody a second face.
    if (!playerElements.empty())
        return;
    playersMost = 0;
    for (Actor_Shootout* fighter : Service::Get<ShootoutService>().GetAllActorsOnTeam(ShootoutTeam::PlayersTeam))
    {
        auto& face = Instantiate(*teamMemberTemplate, teamMemberParent.Get()).Need<HUD_Shootout_TeamMemberElement>();
        face.Init(*fighter);
        face.GetObject().SetSiblingIndex(0); // they stand in the room from right to left
        playerElements.push_back(&face);
    }
    Show(); // at the speed that he likes
}

void HUD_Shootout::Clean()
{
    // The list is emptied before the first face is destroyed, so nothing that reads it meanwhile
    // meets a dying face, and OnUpdate() rests from then on.
    for (const Ref<HUD_Shootout_TeamMemberElement>& face : std::exchange(playerElements, {}))
        face->GetObject().Destroy();
}

// A lesson asks who can do something.
void HUD_Shootout::FtueDarkenatePerk()
{
    // The first ready face in the list answers. When nobody is ready, the question stays
    // unanswered.
    const auto ready = std::ranges::find_if(playerElements, [](const auto& face) { return face->IsPerkReady(); });
    if (ready != playerElements.end())
        ILessons::Answer(&(*ready)->GetObject());
}

void HUD_Shootout::OnUpdate()
{
    if (playerElements.empty())
        return;
    ShowHealth(*playerBar, ShootoutTeam::PlayersTeam, playersMost);
    ShowHealth(*enemyBar, ShootoutTeam::EnemyTeam_1, enemiesMost);
}

// The speed that he chose is kept for the next fight; what isn't a fight runs as always, also a question in its midst.
void HUD_Shootout::OnDisable()
{
    // The service may be gone already when the panel is disabled, hence TryGet. Only the time
    // scale goes back; the chosen step stays for Show().
    if (auto time = Service::TryGet<TimeService>())
        time->SetShootoutTimeScale(1);
}

// Switches

void HUD_Shootout::SetShootoutSpeed(int step)
{
    currentSpeedMultiplierIndex = step;
    // The label counts steps and doesn't name the factor: step 1 reads ×2 and runs at 1.5. The
    // step is used as an index, so it must lie within the array.
    speedText->SetText(Format("×{0}", step + 1));
    Service::Get<TimeService>().SetShootoutTimeScale(SPEED_MULTIPLIERS_GAMEPLAY[size_t(step)]);
}

void HUD_Shootout::UI_ToggleShootoutSpeed()
{
    // The steps go round: 0, 1, 2 and 0 again.
    SetShootoutSpeed((currentSpeedMultiplierIndex + 1) % int(SPEED_MULTIPLIERS_GAMEPLAY.size()));
    EventManager::FireGuarded(Au_ShootoutSpeedChanged{currentSpeedMultiplierIndex}, this);
}

void HUD_Shootout::ToggleAutoPerkUsage(bool on)
{
    // The service holds the value and the panel keeps no copy, so the toggle below reads it from
    // there.
    Service::Get<ShootoutService>().UsePerksAutomatically = on;
    autoPerkOn->SetActive(on);
}

void HUD_Shootout::UI_ToggleAutoPerkUsage()
{
    ToggleAutoPerkUsage(!Service::Get<ShootoutService>().UsePerksAutomatically);
    EventManager::FireGuarded(Au_ShootoutAutoPerk{}, this);
}
