#pragma once

#include "game/ui/panels/dunmarrow_ui_panel.h"

class Image;
class Label;
class UILocLabelBase;

// Explains something by a picture with a few words, page after page.
class PicturePages : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PicturePages>& c);

protected:
    void ShowPage(size_t number, size_t count, const std::string& picture, LocID header, LocID body); // from 1

private:
    Ref<Image> targetImage;
    Ref<UILocLabelBase> headerText;
    Ref<UILocLabelBase> bodyText;
    Ref<Label> pageText;
};

// "Popups/Tutorial": whoever shows it brings his pages, and hears when the player has done with them, in whatever way.
class PNL_FTUE : public PicturePages
{
public:
    static void Describe(Class<PNL_FTUE>& c);

    struct FtuePage
    {
        std::string ImageAddress;
        LocID LocIdHeader;
        LocID LocIdBody;
    };
    void Show(std::vector<FtuePage> pages, Callback<void()> onClosed = {}); // without pages that is at once

    void UI_Continue(); // after the last page it closes
    void UI_Skip();

protected:
    void OnHideCalled() override;

private:
    void ShowCurrentPage();

    std::vector<FtuePage> currentPages;
    size_t currentPage = 0;
    Callback<void()> OnClosed;
};

// "Popups/TutorialImages": a lesson opens it, awaits that its pictures were looked at, and closes it.
class PNL_FTUE_Images : public PicturePages
{
public:
    static void Describe(Class<PNL_FTUE_Images>& c);

    struct ShowImageData
    {
        static void Describe(Class<ShowImageData>& c);

        float Delay = 0; // seconds that it is seen at least
        std::string Image;
        LocID Title;
        LocID Description;
    };
    Task<> ShowImages(std::vector<ShowImageData> images); // done early when somebody closes the panel

    void UI_Next() { nextPressed = true; }

private:
    bool nextPressed = false;
};
