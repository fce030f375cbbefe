#pragma once

#include "engine/scene/component.h"
#include "game/city/city_tables.h"
#include "game/records/city_data.h"

class Animator;
class BuildingEffects;
class TweenAnimator;

// A house of the city that the player has something to do with: a row of the city's table.
class CityBuilding : public Component
{
public:
    static void Describe(Class<CityBuilding>& c);

    virtual void Init(const BuildingMetadata& row) { metadata = row; }
    const BuildingMetadata& Metadata() const { return metadata; }
    int InstanceGUID() const; // in saves
    bool IsSelected() const { return isSelected; }
    virtual bool IsInteractable() const { return true; }

    virtual void OnSelected() { isSelected = true; }
    virtual void OnUnselected() { isSelected = false; }

private:
    std::string row; // of its city's table: "City_LittleHarbour/Dockside Cafe"
    BuildingMetadata metadata;
    bool isSelected = false;
};

// Serves everybody, and can't be bought.
class CityBuilding_GunSmith : public CityBuilding
{
public:
    static void Describe(Class<CityBuilding_GunSmith>& c);

    void UI_SelectBuilding(); // a tap on his sign
    void OnSelected() override;
};

// A business that can be the player's. What he has done with it stands in the save alone, and is read there each time.
class CityBuilding_Purchasable : public CityBuilding
{
public:
    static void Describe(Class<CityBuilding_Purchasable>& c);

    void Init(const BuildingMetadata& row) override;

    // Whose it is
    BuildingData* Record() const; // null until it has been his
    BuildingStates State() const;
    bool IsOwned() const { return State() == BuildingStates::Owned; }
    bool IsRivalOwned() const { return State() == BuildingStates::Rival || State() == BuildingStates::Challenged; }
    bool IsInteractable() const override; // those before it are his, and the mission that it waits for is done
    int Level() const;                    // 0 until then

    // Who works there. With enough levels among them it runs by itself.
    std::vector<std::shared_ptr<Capo>> AssignedCapos() const;
    int TotalCapoLevel() const;
    bool IsCapoLevelRequirementMet() const;
    void AssignCapos(const std::vector<std::shared_ptr<Capo>>& capos);

    // The till. A business that doesn't run by itself waits until it is emptied.
    void PassTime(double seconds);
    double Payout() const; // in the till
    double PayoutPerInterval() const;
    float PayoutInterval() const;
    float RingSeconds() const { return ringSeconds; }       // the interval as time last passed,
    float PercentElapsed() const { return percentElapsed; } // and how much of it had passed: 0 to 1
    double CollectIncome(bool savesGame = true);            // what was in it

    int LevelsToMilestone() const; // at least one

    // What is seen and heard of it; the service has entered it in the save.
    void ShowPurchase();
    void ShowUpgrade();

    void OnSelected() override;
    void OnUnselected() override;

protected:
    void OnUpdate() override;
    void Tell(std::string action) const; // a BuildingEvent
    void ChangeHouse();                  // a living one while it is his, else of card
    void FoldHouse();                    // at once, whosever it is

private:
    std::string requiredMissionGUID; // most wait for none
    Ref<Animator> house;             // of card until it is his; changes with "Change"
    Ref<TweenAnimator> levelUpHop;
    Ref<BuildingEffects> effects;
    bool houseIsAlive = false;
    float ringSeconds = 1;
    float percentElapsed = 0;
};

// One that a rival may hold, until he loses a fight for it.
class CityBuilding_Block : public CityBuilding_Purchasable
{
public:
    static void Describe(Class<CityBuilding_Block>& c);

    static constexpr int AssignableCapos = 4;

    void Init(const BuildingMetadata& row) override;
    void RunOfflineCalculations(double secondsAway);
    void SetChallenged();
    // It is his with the last shot. He sees it when he comes back: until then the rival's house stands there.
    void HideVictory();
    bool IsVictoryHidden() const { return isVictoryHidden; }
    void ShowVictory();

    void OnSelected() override;

private:
    void ShowOwner();

    Ref<SceneObject> unownedContent;    // while the house isn't the player's, it is folded of grey card,
    Ref<SceneObject> rivalOwnedContent; // or of crimson
    bool isVictoryHidden = false;
};
