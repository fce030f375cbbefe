/*
 * Leads the player from a capo to his panel: OnSelected and IntroduceNextCapo both run the
 * coroutine RevealCapo, which marks him as seen, shows the dossier if asked, then his panel, and
 * waits until that is closed. The CapoRevealQueue in the save holds the character ids of those
 * still to be introduced, and RevealCapo takes them out.
 */
#include "engine/ui/input.h"
#include "game/family/cases/case_reveal.h"
#include "game/family/panels/pnl_capo_details.h"
#include "game/family/panels/pnl_new_capo.h"
#include "game/family/people/capo_service.h"
#include "game/family/rewards/reward_service.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

// How the player gets to see somebody.

static UIPanel& ShowPanelOf(const std::shared_ptr<Capo>& capo)
{
    if (capo->IsHired())
        return PNL_CapoDetails::Show(UIPanelIds::Mansion_NewCapo, capo);
    return PNL_NewCapo::Show(capo);
}

void Capo::OnSelected()
{
    const std::shared_ptr<Capo> self = shared_from_this();
    // IsRevealed is read before RevealCapo sets it, so the dossier comes up at the first selection
    // and not again. The event below leads to CapoService::RevealCapo once more, which changes
    // nothing for somebody already revealed.
    Service::Get<DunmarrowUIPanelService>().Run(RevealCapo(!IsRevealed));
    EventManager::FireGuarded(CapoSelectedEvent{self}, self);
    EventManager::FireGuarded(Au_SelectCapo{}, self);
}

Task<> Capo::RevealCapo(bool showDossier)
{
    // Held by the coroutine, so he stays alive over the waits below even if he leaves the lists
    // meanwhile.
    const std::shared_ptr<Capo> self = shared_from_this();
    // He leaves the queue before anything is shown, so he isn't introduced a second time.
    std::erase(SaveGameService::SaveData().CapoRevealQueue, characterDataId);
    Service::Get<CapoService>().RevealCapo(self);
    if (showDossier)
    {
        Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::Mansion_NewCapo); // another's, below the store
        Task<> firstLook = PNL_Dossier::Show(*self);
        co_await firstLook;
    }
    UIPanel& panel = ShowPanelOf(self);
    if (showDossier && Input::IsUntouchedFor(1)) // the folder has closed by itself
        panel.ComeByItself();
    // Comes after the next panel is up, so the dossier stays until there is something to follow
    // it.
    Service::Get<DunmarrowUIPanelService>().Hide(UIPanelIds::Mansion_Dossier);
    Task<> closed = panel.WaitClosed();
    co_await closed;
    CaseReveal::LetRewardsFly(); // he may have left their case for another screen
}

void CapoService::ShowDetails(PanelID dossier, const CapoRef& capo, std::vector<CapoRef> others)
{
    PNL_CapoDetails::Show(dossier, capo, std::move(others));
}

// Who has joined

void CapoService::Introduce(const Capo& capo)
{
    SaveGameService::SaveData().CapoRevealQueue.push_back(capo.characterDataId);
}

bool CapoService::IsAnyoneNew()
{
    const UserCoreData& save = SaveGameService::SaveData();
    return !save.CapoRevealQueue.empty() || !save.WeaponRevealQueue.empty() || !save.PerkRevealQueueById.empty();
}

// Deals with one entry at each call. An id without a hired capo is dropped; left at the front, it
// would hold up those behind it and keep IsAnyoneNew true. An empty queue still leads to the
// rewards, since IsAnyoneNew also counts weapons and perks.
void CapoService::IntroduceNextCapo()
{
    std::vector<std::string>& queue = SaveGameService::SaveData().CapoRevealQueue;
    auto& panels = Service::Get<DunmarrowUIPanelService>();
    if (queue.empty())
        panels.Run(Service::Get<RewardService>().ShowRewardQueue()); // things that an old save has still to show
    else if (const CapoRef capo = GetCapoOfCharacter(queue.front()))
        panels.Run(capo->RevealCapo(true));
    else
        queue.erase(queue.begin());
}
