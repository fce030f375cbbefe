/*
 * Leafs through a list of pages with one index: both step methods hand a neighbouring index to
 * ShowPage, which keeps it in range.
 */
#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"

class Image;

// "Mansion/DebtCollectorsFTUE": what debts are good for, on a few pages. The first time it closes only at the end.
class PNL_DebtCollection_FTUE : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_DebtCollection_FTUE>& c);

    struct PageContentData
    {
        static void Describe(Class<PageContentData>& c);

        Ref<SceneObject> PageContent;
        Ref<Image> PageDot;
    };

    // With 3 pages, index 2 is the last, as 2 + 1 >= 3.
    bool IsOnLastPage() const { return pageIndex + 1 >= int(pageContents.size()); }
    void UI_NextPage() { ShowPage(pageIndex + 1); }
    void UI_PreviousPage() { ShowPage(pageIndex - 1); }
    void UI_Confirm();

protected:
    void OnShowCalled() override;

private:
    void ShowPage(int index);

    std::vector<PageContentData> pageContents;
    Ref<SceneObject> closeButtonObject;
    // Comes with the last page while HasSeenDebtCollector is unset.
    Ref<SceneObject> confirmButtonObject;
    Ref<SceneObject> nextButtonObject;
    Ref<SceneObject> previousButtonObject;
    glm::vec4 selectedDotColor{1};
    glm::vec4 unselectedDotColor{1};

    int pageIndex = 0;
};
