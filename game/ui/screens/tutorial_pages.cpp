/*
 * Shows numbered picture pages in two panels that share their layout but are driven differently.
 * PNL_FTUE keeps its pages, moves on by button calls and tells whoever brought them through
 * OnHideCalled. PNL_FTUE_Images goes through its pictures in one task, which waits for a flag set
 * by the button.
 */
#include "game/ui/screens/tutorial_pages.h"

#include "engine/core/value_types.h"
#include "engine/loop/waits.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/texts/ui_loc_label_base.h"

DESCRIBE(PicturePages)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(targetImage, headerText, bodyText, pageText);
}

void PicturePages::ShowPage(size_t number, size_t count, const std::string& picture, LocID header, LocID body)
{
    targetImage->SetPicture(picture);
    headerText->Set(header);
    bodyText->Set(body);
    pageText->SetText(Format("{0} / {1}", number, count));
}

// Brought by somebody

DESCRIBE(PNL_FTUE)
{
    c.Extends<PicturePages>();
    c.Operation("UI_Continue", &PNL_FTUE::UI_Continue);
    c.Operation("UI_Skip", &PNL_FTUE::UI_Skip);
}

void PNL_FTUE::Show(std::vector<FtuePage> pages, Callback<void()> onClosed)
{
    // The field is emptied before the call, so that the old callback cannot run a second time.
    std::exchange(OnClosed, {})(); // of other pages that were still open
    if (pages.empty())
        return onClosed();
    currentPages = std::move(pages);
    currentPage = 0;
    OnClosed = std::move(onClosed);
    ShowCurrentPage();
    GetPanelService().Show(PanelId());
}

void PNL_FTUE::ShowCurrentPage()
{
    const FtuePage& page = currentPages[currentPage];
    ShowPage(currentPage + 1, currentPages.size(), page.ImageAddress, page.LocIdHeader, page.LocIdBody);
}

void PNL_FTUE::UI_Continue()
{
    // Of 3 pages the last has index 2, and 2 + 1 reaches 3, so the panel closes.
    if (currentPage + 1 >= currentPages.size())
        return UI_Skip();
    ++currentPage;
    ShowCurrentPage();
}

void PNL_FTUE::UI_Skip()
{
    GetPanelService().Hide(PanelId());
}

void PNL_FTUE::OnHideCalled()
{
    DunmarrowUIPanel::OnHideCalled();
    // The field is already empty when the callback runs, so it may call Show with further pages,
    // and their callback stays.
    std::exchange(OnClosed, {})();
}

// Awaited by a lesson

DESCRIBE(PNL_FTUE_Images)
{
    c.Extends<PicturePages>();
    c.Operation("UI_Next", &PNL_FTUE_Images::UI_Next);
}

DESCRIBE(PNL_FTUE_Images::ShowImageData)
{
    FIELDS(Delay, Image, Title, Description);
}

Task<> PNL_FTUE_Images::ShowImages(std::vector<ShowImageData> images)
{
    for (size_t i = 0; i < images.size() && IsOpen(); ++i)
    {
        const ShowImageData& image = images[i];
        // Reset before the delay, so that a press during it counts: with a delay of 2 s and a
        // press after 1 s, the next picture comes at 2 s.
        nextPressed = false;
        ShowPage(i + 1, images.size(), image.Image, image.Title, image.Description);
        co_await Delay(image.Delay);
        // Closing the panel ends this wait and then the loop. During the delay it is noticed only
        // when that is over.
        Task<> next = WaitUntil([this] { return nextPressed || !IsOpen(); });
        co_await next;
    }
}
