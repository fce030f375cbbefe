/*
 * Fills one slot of a business panel with a capo's icon, level and idle city skills, or hides the
 * card when the slot is empty.
 */
#include "game/city/panels/capo_element.h"

#include "engine/core/value_types.h"
#include "engine/ui/label.h"
#include "game/family/people/capo_service.h"
#include "game/family/people/character_data.h"
#include "game/family/people/details/skill_widgets.h"
#include "game/family/people/idle_skills.h"
#include "game/ui/panels/ui_panel_ids.h"
#include "game/ui/widgets/ui_icon_element.h"

DESCRIBE(CapoElement)
{
    c.Extends<Component>();
    c.Namespace("Dunmarrow.City");
    FIELDS(card, icon, levelText, idleSkillButtons);
    c.Operation("UI_ShowCapoInfo", &CapoElement::UI_ShowCapoInfo);
}

void CapoElement::Refresh(std::shared_ptr<Capo> newCapo, const BuildingMetadata& building)
{
    capo = std::move(newCapo);
    // An empty slot keeps its old icon and level, unseen while the card is inactive.
    card->SetActive(capo != nullptr);
    if (!capo)
        return;
    icon->SetIconDirectly(capo->IconAddress(), capo->CardRarity());
    levelText->SetText(ToText(capo->Level));
    const std::vector<std::string>& skills = capo->GetCharacterData().idleCitySkillIds;
    for (size_t i = 0; i < idleSkillButtons.size(); ++i)
    {
        // There may be fewer skills than buttons, and a skill may not be found; either way the
        // button is hidden. Skills beyond the last button aren't shown.
        const auto* skill = i < skills.size() ? IdlePassiveCitySkillsService::TryGetSkill(skills[i]) : nullptr;
        if (!skill)
        {
            idleSkillButtons[i]->Hide();
            continue;
        }
        idleSkillButtons[i]->Show({*skill, *capo});
        // A skill that does nothing for this business stays visible, but grey.
        idleSkillButtons[i]->SetGreyscale(
            !IdlePassiveCitySkillsService::DoesPassiveSkillAffectBuilding(skill->Id, building));
    }
}

void CapoElement::UI_ShowCapoInfo()
{
    if (capo)
        CapoService::ShowDetails(UIPanelIds::Shootout_CapoDetails, capo);
}
