/*
 * Leads through the pages of an explanation and records that the player has seen it. ShowPage sets
 * page, dots and buttons together. HasSeenDebtCollector decides the way out: while it is unset the
 * close button is hidden, and the last page brings up the confirm button, whose UI_Confirm sets
 * it.
 */
#include "game/debts/panels/pnl_debt_collection_ftue.h"

#include "engine/core/value_types.h"
#include "engine/scene/scene_value_types.h"
#include "engine/ui/image.h"
#include "game/framework/events/event_manager.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"

#include <algorithm>

DESCRIBE(PNL_DebtCollection_FTUE::PageContentData)
{
    FIELDS(PageContent, PageDot);
}

DESCRIBE(PNL_DebtCollection_FTUE)
{
    using T = PNL_DebtCollection_FTUE;
    c.Extends<DunmarrowUIPanel>();
    c.Namespace("Dunmarrow.Mansion");
    FIELDS(pageContents, closeButtonObject, confirmButtonObject, nextButtonObject, previousButtonObject,
           selectedDotColor, unselectedDotColor);
    c.Operation("UI_NextPage", &T::UI_NextPage);
    c.Operation("UI_PreviousPage", &T::UI_PreviousPage);
    c.Operation("UI_Confirm", &T::UI_Confirm);
}

void PNL_DebtCollection_FTUE::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    closeButtonObject->SetActive(SaveGameService::SaveData().HasSeenDebtCollector);
    // Must come before ShowPage, which switches it on at once if the first page is also the last.
    confirmButtonObject->SetActive(false);
    ShowPage(0);
}

void PNL_DebtCollection_FTUE::ShowPage(int index)
{
    // A step past either end stays on the end page. At least one page is needed, as std::clamp
    // wants an upper bound no lower than 0.
    pageIndex = std::clamp(index, 0, int(pageContents.size()) - 1);
    for (size_t i = 0; i < pageContents.size(); ++i)
    {
        const bool isShown = int(i) == pageIndex;
        pageContents[i].PageContent->SetActive(isShown);
        pageContents[i].PageDot->color = isShown ? selectedDotColor : unselectedDotColor;
    }
    // Once on, it stays on when he leafs back.
    if (IsOnLastPage() && !SaveGameService::SaveData().HasSeenDebtCollector)
        confirmButtonObject->SetActive(true);
    previousButtonObject->SetActive(pageIndex > 0);
    nextButtonObject->SetActive(!IsOnLastPage());
}

void PNL_DebtCollection_FTUE::UI_Confirm()
{
    // Set and saved before the event, so its listeners find the flag.
    SaveGameService::SaveData().HasSeenDebtCollector = true;
    SaveGameService::SaveGame();
    UI_ClosePopup_Confirm();
    EventManager::FireGuarded("OnDebtsExplained", this);
}
