#pragma once

#include "game/family/people/character_data.h"
#include "game/ui/texts/loc_struct.h"

#include <optional>

// What is on a card: a line for each part. It is made of what the card stands for, and may be changed before it is
// shown:
//     CardFace face = CardFace::Of(capo);
//     face.isSelected = true;
//     card.Show(face).Forget();
struct CardFace
{
    using CapoRef = std::shared_ptr<Capo>;

    // Things, and whatever else has details
    struct Thing
    {
        CardRef cardDetails;
        int level = -1; // below 1: none is shown
        int quantity = 1;
        int requiredCardsToUpgrade = 10; // 0: neither the count nor its bar is shown
        CapoRef ownerCapo;               // who carries it
        bool canLevelUp = false;
        bool isNew = false;
        bool isCard = false; // "Hip flask card"
        int collectableOwned = -1;
        int collectableCost = -1; // above 1: cards owned are counted against it
        bool isOwned = true;
        bool showRequiredAmount = true; // "3 / 10" on a bar, or else "+3"
    };
    static CardFace Of(const Thing& thing);
    static CardFace Of(const CapoRef& capo);            // nobody: an empty card
    static CardFace Of(const CharacterData& character); // who may join the family
    static CardFace Of(double amount, CurrencyTypes currency);
    static CardFace Of(EBriefcaseType type, int quantity);
    static CardFace OfToken(Rarity rarity);
    // Any card of a rarity, for luck to decide. A preview tells how many there are below the title, instead of in it.
    static CardFace OfSurprise(const char* icon, LocID title, Rarity rarity, int quantity, int required,
                               bool isPreview);

    // "3 / 10" on a bar, or else "+3". Where nothing is required there is neither.
    void Count(int quantity, int required, bool showRequiredAmount = true);
    // For something that needs a level: whoever is busy or too weak is covered, and nobody is selected.
    void SetAvailability(bool isBusy, bool isTooWeak);

    CardRef details; // what it stands for; strangers and surprises have none
    CapoRef capo;    // his health and his power are followed

    LocStruct title;
    std::string icon;
    Rarity rarity = Rarity::Common;
    bool namesRarity = false;
    bool isOwned = true; // else it looks pale and plain, however rare it is
    int level = 0;       // below 1: none is shown
    int stars = 0;       // 0: not even empty ones

    std::string count;
    std::optional<float> bar; // how full it is

    int collected = 0;   // cards of what he lacks
    int collectCost = 0; // above 1: they are counted against it

    Capo::Stats unitClass = Capo::Stats::None;
    std::optional<Capo::LoyaltyStatus> loyalty;
    std::vector<std::string> citySkills; // their ids
    CapoRef owner;                       // who carries it

    // Marks
    bool canLevelUp = false;
    bool canRankUp = false;
    bool isNew = false;
    bool isExplained = false; // a tap tells how to get it
    bool isWorking = false;
    bool isMeeting = false; // in a room of the mansion

    // Covers, which may lie on each other
    bool isBusy = false;
    bool isTooWeak = false;
    bool isInJail = false;

    std::optional<bool> isSelected; // none: taps choose
    std::optional<bool> isDisabled; // none: it stays as it is
};
