#pragma once

#include "game/narrative/narrative_nodes.h"

ENUM(SelectedChoice, Choice01, Choice02, Choice03, PremiumChoice);

// One way to go on that the player may choose. A label or an item makes it exist.
struct NarrativeChoice
{
    static void Describe(Class<NarrativeChoice>& c);

    NarrativeLocHandler locHandler;
    std::string itemId;                        // what he gets, where things are chosen
    NarrativeLocHandler tooltip;               // what a screen may say about it
    Ref<ConditionalNodeBase> conditionalInput; // else it can't be selected
    NarrativeNodes output;
};

// The player is asked something. A screen asks CanSelectChoice, and says what he has selected.
//     "choices": { "Choice01": { "locHandler": "Ask_Rent", "output": ["rent"] }, "Choice02": … }
class MultipleChoiceBase : public NarrativeNodeBase
{
public:
    static void Describe(Class<MultipleChoiceBase>& c);

    virtual bool HasChoice(SelectedChoice choice) const = 0;
    virtual NarrativeLocHandler GetLocIDForChoice(SelectedChoice choice) const = 0;
    virtual bool CanSelectChoice(SelectedChoice choice) const;
    void OnChoiceSelected(SelectedChoice choice) { selectedChoice = choice; }
    NarrativeNodes GetNextNodes() const override { return ChoiceOf(selectedChoice).output; }

    NarrativeLocHandler questionDialogueLocHandler;
    std::string talkingCharacterId;
    std::map<SelectedChoice, NarrativeChoice> choices;
    int premiumCurrencyCost = 5;
    SelectedChoice selectedChoice = SelectedChoice::Choice01; // also from an earlier play

protected:
    const NarrativeChoice& ChoiceOf(SelectedChoice choice) const; // an empty one where there is none
};

class MultipleChoiceNode : public MultipleChoiceBase
{
public:
    static void Describe(Class<MultipleChoiceNode>& c);
    bool HasChoice(SelectedChoice choice) const override;
    NarrativeLocHandler GetLocIDForChoice(SelectedChoice choice) const override { return ChoiceOf(choice).locHandler; }
};

// He gets what he chooses.
class MultipleChoiceItemNode : public MultipleChoiceBase
{
public:
    static void Describe(Class<MultipleChoiceItemNode>& c);
    bool HasChoice(SelectedChoice choice) const override;
    NarrativeLocHandler GetLocIDForChoice(SelectedChoice choice) const override;
    void ResolveNode() override;
};

// All choices are told, in any order; after each the dialogue comes back here, and after the last one it goes on.
class UnorderedSequenceNode : public MultipleChoiceNode
{
public:
    static void Describe(Class<UnorderedSequenceNode>& c);

    bool CanSelectChoice(SelectedChoice choice) const override;
    int GetRemainingChoicesCount() const { return int(choicesRemaining.size()); }

    void InitialiseNode() override;
    void ResolveNode() override;
    NarrativeNodes GetNextNodes() const override;
    bool FallbackToThisNodeWhenDialogueIsOver() const override { return bool(next); }

    NarrativeNodes whenFinishedAllSelectionsOutput;

private:
    std::vector<SelectedChoice> choicesRemaining;
    std::optional<SelectedChoice> next; // none once all are told
};
