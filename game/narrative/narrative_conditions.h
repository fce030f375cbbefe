/*
 * Yes-or-no questions that can be nested into a tree. The leaves give a constant or ask about the
 * state of the story, and the pair nodes combine two answers. Whoever holds the root, such as a
 * choice, calls GetResult, which passes down through the inputs. An input left out counts as false
 * instead of failing, and that decides what a half-filled pair answers.
 */
#pragma once

#include "engine/core/class_info.h"
#include "engine/core/enum_names.h"

// What a branch or a choice asks. It is answered anew each time.
class ConditionalNodeBase : public Object
{
public:
    static void Describe(Class<ConditionalNodeBase>& c);
    virtual bool GetResult() const = 0;
};

class ConditionalTrueNode : public ConditionalNodeBase
{
public:
    static void Describe(Class<ConditionalTrueNode>& c);
    bool GetResult() const override { return true; }
};

class ConditionalFalseNode : public ConditionalNodeBase
{
public:
    static void Describe(Class<ConditionalFalseNode>& c);
    bool GetResult() const override { return false; }
};

// Of two others; one that is missing is false.
class ConditionalPairNode : public ConditionalNodeBase
{
public:
    static void Describe(Class<ConditionalPairNode>& c);

    // Either may be empty, and either may be another pair.
    Ref<ConditionalNodeBase> input1;
    Ref<ConditionalNodeBase> input2;

protected:
    bool Result1() const { return input1 && input1->GetResult(); }
    bool Result2() const { return input2 && input2->GetResult(); }
};

// With an input missing this is always false.
class ConditionalAndNode : public ConditionalPairNode
{
public:
    static void Describe(Class<ConditionalAndNode>& c);
    // A single & doesn't stop at a false first input, so a second one without an id still logs its
    // error.
    bool GetResult() const override { return bool(Result1() & Result2()); } // both are asked
};

class ConditionalOrNode : public ConditionalPairNode
{
public:
    static void Describe(Class<ConditionalOrNode>& c);
    // Here the second input is asked only if the first is false.
    bool GetResult() const override { return Result1() || Result2(); }
};

// Two false answers are equal too, so with both inputs missing this is true.
class ConditionalEqualNode : public ConditionalPairNode
{
public:
    static void Describe(Class<ConditionalEqualNode>& c);
    bool GetResult() const override { return Result1() == Result2(); }
};

// True if exactly one input is. Paired with a ConditionalTrueNode it turns the other answer round:
// true != true is false, and false != true is true.
class ConditionalNotEqualNode : public ConditionalPairNode
{
public:
    static void Describe(Class<ConditionalNotEqualNode>& c);
    bool GetResult() const override { return Result1() != Result2(); }
};

// IsEventOff isn't the plain opposite of IsEventActive: without an id, both answer false.
class EventFlagConditionalNode : public ConditionalNodeBase
{
public:
    static void Describe(Class<EventFlagConditionalNode>& c);
    bool GetResult() const override;

    MEMBER_ENUM(CheckType, IsEventActive, IsEventOff);
    std::string eventFlagId;
    CheckType eventFlagCheckType = CheckType::IsEventActive;
};

class HasItemInInventoryConditionalNode : public ConditionalNodeBase
{
public:
    static void Describe(Class<HasItemInInventoryConditionalNode>& c);
    bool GetResult() const override;

    std::string itemId;
    // By default a single one is enough.
    int requiredItemsCount = 1;
};

// Asks about the one current piece of clothing, not about what he owns;
// HasItemInInventoryConditionalNode does that.
class WearingClothingConditionalNode : public ConditionalNodeBase
{
public:
    static void Describe(Class<WearingClothingConditionalNode>& c);
    bool GetResult() const override;

    MEMBER_ENUM(CheckType, IsWearingClothing, IsNotWearingClothing);
    std::string clothingItemId;
    CheckType clothingCheckType = CheckType::IsWearingClothing;
};
