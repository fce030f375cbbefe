/*
 * Adds people, cards and tokens to the family, sets levels and city skills, and gives or takes all
 * items. Options turns game data into dropdown entries whose values are ids or enum names, and the
 * operations read those values back by field index. They check that the input is there and leave
 * the changes themselves to DeveloperGifts, CapoService and CharacterDataService. An operation
 * whose required input is missing does nothing.
 */
#include "engine/core/value_types.h"
#include "game/devtools/panel/debug_tab.h"
#include "game/devtools/panel/developer_gifts.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data_service.h"
#include "game/family/people/idle_skills.h"
#include "game/framework/services/service.h"
#include "game/ui/texts/loc_manager.h"

// The family: who belongs to it, and how strong he is.
class DebugPeopleTab : public DebugTab
{
public:
    static void Describe(Class<DebugPeopleTab>& c);

    void UI_AddCapo(const DebugValues& values);
    void UI_AddCapoCard(const DebugValues& values);
    void UI_AddCapoToken(const DebugValues& values);
    void UI_SetCapoLevel(const DebugValues& values);
    void UI_UnlockAllItemsButtonClick(const DebugValues& values);
    void UI_RemoveAllOwnedItems();
    void UI_AssignPassiveCitySkillToCapo(const DebugValues& values);

protected:
    std::vector<DebugOption> Options(const std::string& list) const override;
};

DESCRIBE(DebugPeopleTab)
{
    c.Extends<DebugTab>();
    c.Operation("UI_AddCapo", &DebugPeopleTab::UI_AddCapo);
    c.Operation("UI_AddCapoCard", &DebugPeopleTab::UI_AddCapoCard);
    c.Operation("UI_AddCapoToken", &DebugPeopleTab::UI_AddCapoToken);
    c.Operation("UI_SetCapoLevel", &DebugPeopleTab::UI_SetCapoLevel);
    c.Operation("UI_UnlockAllItemsButtonClick", &DebugPeopleTab::UI_UnlockAllItemsButtonClick);
    c.Operation("UI_RemoveAllOwnedItems", &DebugPeopleTab::UI_RemoveAllOwnedItems);
    c.Operation("UI_AssignPassiveCitySkillToCapo", &DebugPeopleTab::UI_AssignPassiveCitySkillToCapo);
}

static std::vector<DebugOption> Cast()
{
    // The value of an entry is the character's id, while the name and icon are there for the eye.
    std::vector<DebugOption> cast;
    for (const CharacterRef& person :
         Service::Get<CharacterDataService>().GetAllCharactersOfType(CharacterType::Player))
        cast.push_back({person->id, person->CharacterName().SubString(), person->iconAddress});
    return cast;
}

static std::vector<DebugOption> CitySkills()
{
    std::vector<DebugOption> skills;
    // A skill needs at least one effect, because the target of its first one opens the text.
    for (const auto& [id, skill] : IdlePassiveCitySkillsService::Skills())
        skills.push_back(
            {id,
             Format("{0}: {1}", skill.SkillEffects.front().Target, LocManager::GetTextViaLocHashID(skill.NameLocId)),
             skill.IconAddress});
    // The text begins with the target, so sorting by it also puts skills with the same target next
    // to each other.
    std::ranges::sort(skills, {}, &DebugOption::text);
    return skills;
}

std::vector<DebugOption> DebugPeopleTab::Options(const std::string& list) const
{
    if (list == "Rarities")
        return NamesOf<Rarity>();
    if (list == "Cast")
        return Cast();
    // Any list name not handled above gets the family, so a new list needs its own test before
    // this line.
    return list == "CitySkills" ? CitySkills() : Family();
}

static CapoService::CapoRef ChosenCapo(const DebugValues& values)
{
    // A field without a whole number, such as a dropdown that has nothing to offer, asks for id
    // -1. The callers test the result for null before they use it.
    return Service::Get<CapoService>().GetHiredCapo(values.Whole(0).value_or(-1));
}

void DebugPeopleTab::UI_AddCapo(const DebugValues& values)
{
    const auto rarity = values.Member<Rarity>(0);
    // Null if no rarity was chosen or no unused character of that rarity is left; the test below
    // covers both.
    const CharacterRef newcomer = rarity ? Service::Get<CharacterDataService>().FindUnusedCharacter(*rarity) : nullptr;
    if (!newcomer || !values.Whole(1))
        return;
    auto& capos = Service::Get<CapoService>();
    // He is made at 1 and raised before he is hired, so he joins the family with the level asked
    // for.
    const CapoService::CapoRef capo = capos.MakeCapo(newcomer->rarity, 1, newcomer->id);
    DeveloperGifts::RaiseTo(*capo, *values.Whole(1));
    capos.HireCapo(capo);
}

void DebugPeopleTab::UI_AddCapoCard(const DebugValues& values)
{
    // Just the count is checked here; the id in field 0 is passed on as it stands.
    if (const std::optional<int> count = values.Whole(1))
        DeveloperGifts::AddCards<CharacterData>(values.Text(0), *count);
}

void DebugPeopleTab::UI_AddCapoToken(const DebugValues& values)
{
    const auto rarity = values.Member<Rarity>(0);
    const std::optional<int> count = values.Whole(1);
    if (rarity && count)
        DeveloperGifts::AddTokens(*rarity, *count);
}

// With the stars that he has
void DebugPeopleTab::UI_SetCapoLevel(const DebugValues& values)
{
    const CapoService::CapoRef capo = ChosenCapo(values);
    if (capo && values.Whole(1))
        DeveloperGifts::SetLevel(*capo, *values.Whole(1));
}

void DebugPeopleTab::UI_UnlockAllItemsButtonClick(const DebugValues& values)
{
    // An empty or unreadable field counts as 1, so this button works without any input.
    DeveloperGifts::GiveEverything(values.Whole(0).value_or(1));
}

void DebugPeopleTab::UI_RemoveAllOwnedItems()
{
    DeveloperGifts::TakeEverything();
}

void DebugPeopleTab::UI_AssignPassiveCitySkillToCapo(const DebugValues& values)
{
    const CapoService::CapoRef capo = ChosenCapo(values);
    // The skill is stored under the character's id and not in the capo himself. Empty text means
    // that no skill was chosen, and then the old one stays.
    if (capo && !values.Text(1).empty())
        Service::Get<CharacterDataService>().SetIdleCitySkill(capo->characterDataId, values.Text(1));
}
