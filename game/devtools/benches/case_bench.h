#pragma once

#include "engine/scene/component.h"
#include "game/records/item_kinds.h"

// For developers: a button for each way in which something comes out of a case. It stays while the game goes on around
// it.
//     ./play --scene tests/scenes/cases.json
class CaseBench : public Component
{
public:
    static void Describe(Class<CaseBench>& c);

    void OpenCase(EBriefcaseType type);
    void OpenTen(EBriefcaseType type);
    void OpenFixedCase(); // whose content is settled
    void OpenEquipment(EBriefcaseTypes type);
    void OpenEquipmentToNextLevel(EBriefcaseTypes type);
    void OpenBundle();
    void ShowPack(std::string panel); // by its id
    void CraftGun();
    void ShowCaseCard();
    void ClaimOfferwallGold();
    void GoToNextCity(); // and be greeted there
    void GiveCases();    // that wait in the store
    void GiveMoney();

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    bool isSettled = false;
};
