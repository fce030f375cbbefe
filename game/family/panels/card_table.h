#pragma once

#include "engine/scene/component.h"

class UI_InventoryItem;

// For developers: lays out a card of every kind, in every state.
//     ./play --scene tests/scenes/cards.json
class CardTable : public Component
{
public:
    static void Describe(Class<CardTable>& c);

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    UI_InventoryItem& Add();
    void AddThings();
    void AddPeople();
    void AddSurprises();

    Ref<SceneObject> content;
    bool isLaidOut = false;
};
