/*
 * Shows the chosen option on the dropdown and, while it is open, an entry for each option in its
 * list. Open makes, fills and connects the entries; a click on one closes the list and goes
 * through Set, which tells the listeners. Refresh brings the value into range before anything is
 * shown.
 */
#include "engine/ui/dropdown.h"

#include "engine/core/value_types.h"
#include "engine/scene/templates.h"
#include "engine/ui/picture_index.h"
#include "engine/ui/screen.h"
#include "engine/ui/scroll_view.h"

#include <algorithm>

DESCRIBE(DropdownOption)
{
    FIELDS(text);
    c.Field("picture", &DropdownOption::picture, pictureName);
}

DESCRIBE(Dropdown)
{
    c.Extends<Control>();
    FIELDS(options, value, label, icon, list, item, change);
}

void Dropdown::Set(int index)
{
    int before = value;
    SetSilently(index);
    // Compared after the clamping: with three options and the last one chosen, Set(9) ends at 2
    // again and tells nobody.
    if (value == before)
        return;
    change.Call(*this, value);
    changed(value);
}

void Dropdown::SetSilently(int index)
{
    value = index;
    Refresh();
}

void Dropdown::OnFieldsChanged()
{
    Control::OnFieldsChanged();
    Refresh();
}

void Dropdown::ShowOption(const DropdownOption& option, Label* text, Image* picture)
{
    if (text)
        text->SetText(option.text);
    if (!picture)
        return;
    picture->SetPicture(option.picture);
    // An option without a picture hides the icon's whole object.
    picture->GetObject().SetActive(!option.picture.empty());
}

void Dropdown::Refresh()
{
    // Without options the upper limit would be -1, below the lower one, which clamp doesn't allow;
    // so the value becomes 0.
    value = std::clamp(value, 0, std::max(int(options.size()) - 1, 0));
    if (!options.empty())
        ShowOption(options[value], label.Get(), icon.Get());
}

void Dropdown::OnSelected(bool selected)
{
    Control::OnSelected(selected);
    // Choosing presses something in the list; everything else closes it.
    const SceneObject* now = Pointer::Selected();
    if (!selected && !(now && list && now->IsDescendantOf(*list)))
        Open(false);
}

void Dropdown::Open(bool on)
{
    if (!list)
        return;
    list->SetActive(on);
    SceneObject* parent = on && item ? item->GetObject().Parent() : nullptr;
    if (!parent)
        return;
    // Copies are only ever added. Entries beyond the options are switched off below and used again
    // when there are more.
    while (parent->Children().size() < options.size())
        Instantiate(item->GetObject(), parent);
    for (int i = 0; i < int(parent->Children().size()); ++i)
    {
        SceneObject& entry = *parent->Children()[i];
        entry.SetActive(i < int(options.size()));
        if (!entry.IsActive())
            continue;
        // Sought from the first child on, so that an Image on the entry itself isn't taken for the
        // option's.
        Image* picture = entry.Children().empty() ? nullptr : entry.Children()[0]->FindInChildren<Image>();
        ShowOption(options[i], entry.FindInChildren<Label>(), picture);
        // A second listener would choose twice. When three options grow to five, only entries 3
        // and 4 are connected.
        if (i < entriesSubscribed)
            continue;
        ++entriesSubscribed;
        entry.Need<Button>().clicked.Add(Callback<void()>(
            [this, i]
            {
                // Closed first, so that whoever hears of the change finds the list closed.
                Open(false);
                Set(i);
            }));
    }
    KeepOnScreen(*Rect::Of(*list));
    if (auto* view = list->FindInChildren<ScrollView>(); view && !options.empty())
        view->ScrollTo(*Rect::Of(*parent->Children()[value]));
}

// The list goes to the other side of the dropdown where less of it would be off the screen.
void Dropdown::KeepOnScreen(Rect& rect)
{
    auto hidden = [&rect]
    {
        const Area seen = rect.ScreenArea();
        return std::max(-seen.low.y, 0.0f) + std::max(seen.high.y - Screen::Size().y, 0.0f);
    };
    auto change = [&rect]
    {
        RectPlace place = rect.Place();
        // A list that hangs below, with anchors at 0, pivot 1 and offset -8, then stands above
        // with anchors at 1, pivot 0 and offset 8. Doing it twice restores the first place.
        for (float* part : {&place.anchorMin.y, &place.anchorMax.y, &place.pivot.y})
            *part = 1 - *part;
        place.offset.y = -place.offset.y;
        rect.SetPlace(place);
    };
    const float before = hidden();
    if (before == 0)
        return;
    change();
    // If the other side hides as much or more, the second change takes the list back.
    if (hidden() >= before)
        change();
}
