#pragma once

#include "engine/scene/scene_object.h"
#include "game/records/mansion_records.h"
#include "game/ui/panels/dunmarrow_ui_panel.h"

class Label;
class UI_IconElement;
class UILocLabelTextMesh;
struct MansionRoomSettings;

// The card of a room: whether it is the player's, and whether he could furnish it. A tap leads there.
class UIMansionRoom : public Component
{
public:
    static void Describe(Class<UIMansionRoom>& c);

    void Init(MansionRoomType newType);
    bool isUnlocked() const;
    bool CanAfford() const;
    void UI_SelectRoom();

private:
    Ref<SceneObject> unlockableContent;
    Ref<SceneObject> ownedContent;
    Ref<SceneObject> canAffordNotification;

    MansionRoomType type{};
};

// A room in a list: what it makes, and how far it is.
class UI_RoomListEntry : public Component
{
public:
    static void Describe(Class<UI_RoomListEntry>& c);

    void Refresh(const MansionRoomSettings& room);

private:
    Ref<UI_IconElement> icon;
    Ref<UILocLabelTextMesh> nameLabel;
    Ref<UILocLabelTextMesh> levelLabel;
    Ref<UILocLabelTextMesh> requirementLabel; // the city that it waits for
    Ref<Label> statLabel;                     // what it makes in an hour
};

// "Mansion/RoomsList": all rooms of the house. Whoever shows it refreshes it.
class PNL_MansionRoomsList : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_MansionRoomsList>& c);

    void Refresh();
    void UI_BtnClose();

private:
    std::vector<Ref<UI_RoomListEntry>> roomItems;
};

// "Mansion/NewRooms": those that can be opened from now on.
class PNL_NewRooms : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_NewRooms>& c);

    void Refresh(const std::vector<MansionRoomSettings>& rooms);

private:
    std::vector<Ref<UI_RoomListEntry>> newRoomElements;
};

// "Mansion/Main": an empty screen over the house.
class PNL_Mansion : public DunmarrowUIPanel
{
public:
    static void Describe(Class<PNL_Mansion>& c);
};
