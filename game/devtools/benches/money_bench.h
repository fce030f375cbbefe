#pragma once

#include "engine/scene/component.h"
#include "game/records/currency_types.h"
#include "game/records/item_kinds.h"

class Label;

// For developers: a button for each way in which money comes and goes. It stays while the game goes on around it.
//     ./play --scene tests/scenes/money.json
class MoneyBench : public Component
{
public:
    static void Describe(Class<MoneyBench>& c);

    // For buttons; what is earned sets off from the one that has the currency's name
    void Earn(CurrencyTypes currency);
    void EarnRow(); // as if from ten houses
    void Spend(CurrencyTypes currency);
    void FallShort(CurrencyTypes currency);
    void OpenBriefcase(EBriefcaseType type);
    void BoostIncome();
    void BeAway(int minutes);
    void BeAwayOverMidnight();

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    Task<> EarnInTurn(int times);

    Ref<Label> state;
    bool isSettled = false;
};
