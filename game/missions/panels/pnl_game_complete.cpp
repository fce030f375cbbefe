/*
 * Fills the panel at the end of the game whenever it is shown. OnShowCalled writes three numbers
 * from the save and then has TakePhotograph build the group picture. That clears the former
 * picture first, so showing the panel again doesn't double the people.
 */
#include "engine/core/date_time.h"
#include "engine/scene/templates.h"
#include "engine/ui/label.h"
#include "engine/ui/rect.h"
#include "game/family/people/capo_service.h"
#include "game/state/save_game_service.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

// "GameComplete": the last Evening Post, with a photograph of everybody whom the player has.
class PNL_GameComplete : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_GameComplete>& c);

protected:
    void OnShowCalled() override;

private:
    void TakePhotograph();

    Ref<SceneObject> photograph;
    Ref<Label> jobs;
    Ref<Label> debts;
    Ref<Label> hours;
};

DESCRIBE(PNL_GameComplete)
{
    c.Extends<DunmarrowUIPanel>();
    FIELDS(photograph, jobs, debts, hours);
}

void PNL_GameComplete::OnShowCalled()
{
    DunmarrowUIPanel::OnShowCalled();
    const UserCoreData& save = SaveGameService::SaveData();
    jobs->SetText(ToText(save.lifetimeMissionsCompleted));
    debts->SetText(ToText(save.DebtCollectorIndex));
    hours->SetText(ToText(save.TotalPlayTimeTicks / TimeSpan::ticksPerHour));
    TakePhotograph();
}

// The first of all stands in the middle of the front row, and each row is filled from its middle outwards.
void PNL_GameComplete::TakePhotograph()
{
    // The loop ends only because DestroyNow takes the child out of the list at once.
    while (!photograph->Children().empty())
        photograph->Children().back()->DestroyNow();
    const auto& people = CapoService::HiredCapos();
    // With nobody there, rows would be 0 and the division for inRow would fail.
    if (people.empty())
        return;
    const int count = int(people.size());
    // At most eight stand in a row, and the rows are evened out: 17 people give 3 rows with inRow
    // 6, so 6, 6 and 5.
    const int rows = (count + 7) / 8;
    const int inRow = (count + rows - 1) / rows;
    const glm::vec2 room = photograph->Need<Rect>().Size();
    // The extra half step leaves room for the rows, which are shifted a quarter step to either
    // side.
    const float step = room.x / (float(inRow) + 0.5f);
    const float rise = 0.42f; // of a face
    // The second bound is the height: the last row starts at rise * (rows - 1) - 0.07 and is 1
    // high, so three rows need 1.77 sizes.
    const float size = std::min(1.87f * step, room.y / (0.93f + rise * float(rows - 1)));
    // The back row is made first, so the front row comes last among the children.
    for (int row = rows - 1; row >= 0; --row)
        for (int i = 0; i < inRow && row * inRow + i < count; ++i)
        {
            // For an odd inRow, i runs through the places 0, 1, -1, 2, -2; for an even one, half a
            // place less: -0.5, 0.5, -1.5, 1.5.
            const float fromMiddle = float(i % 2 ? (i + 1) / 2 : -i / 2) - (inRow % 2 ? 0 : 0.5f);
            const float x = (fromMiddle + (row % 2 ? 0.25f : -0.25f)) * step;
            const float y = (rise * float(row) - 0.07f) * size;
            Instantiate(
                "missions/photographed",
                {{"picture", people[size_t(row * inRow + i)]->IconAddress()},
                 {"rect",
                  Json::Members{{"at", "bottom"}, {"size", Json::Array{size, size}}, {"offset", Json::Array{x, y}}}}},
                photograph.Get());
        }
}
