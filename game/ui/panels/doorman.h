#pragma once

#include "engine/core/callback.h"
#include "engine/core/enum_names.h"
#include "engine/scene/component.h"
#include "game/framework/services/service_kinds.h"
#include "game/ui/panels/panel_id.h"

#include <array>

class UIPanel;

// All who come to the player without being asked, the most urgent first.
ENUM(Visitor, Bookkeeper, Story, Arrest, LoginRewardsFirstWeek, LoginRewards, News, Ledger, Delivery, Case, Newcomer,
     Offer, Lesson);

struct Visit
{
    Callback<bool()> isDue; // asked right before
    Callback<void()> show;
    bool comesToMansion = false; // as well as to the city
};

// What a visitor has to show opens.
struct VisitorEvent
{
    Visitor who;
};

// Knows whether the player is free, and who comes to him next. Whoever has something to show that he hasn't asked for
// says so once, when his service has started:
//     Doorman::Expect(Visitor::News, {.isDue = {this, &News::AreUnread}, .show = {this, &News::Open}});
// After a breath in which the player was free, the most urgent one who is due comes in. The others wait for the next.
class Doorman : public Component, public IServiceStandard
{
public:
    static void Describe(Class<Doorman>& c);

    static void Expect(Visitor who, Visit visit) { visits[size_t(who)] = std::move(visit); }

    // He looks at his city or his mansion, nothing lies over it or moves, and no finger is on the screen.
    bool PlayerIsFree() const;
    static bool IsAnythingOpen();
    static bool IsScreen(PanelID id);                         // and not the HUD, an arrow or a developer's tool
    static const UIPanel* ScreenOf(const SceneObject& thing); // null: it belongs to the place itself, or to such a one
    static bool IsCovered(const SceneObject& thing);          // its screen is closed, or lies below another one

    // For one who can't wait until the player is free: all that is open closes, as if he went back. If something keeps
    // him there, the visitor waits like all others.
    void LetInAtOnce(Visitor who);

    void InitEssentials() override { visits = {}; }
    void InitFinal() override {}

protected:
    void OnUpdate() override;

private:
    void LetIn(Visitor who);

    double freeSince = 0;
    static inline std::array<Visit, size_t(Visitor::Lesson) + 1> visits;
};

// Whoever shows something without a panel keeps all visitors waiting as long as he has one of these.
class DoNotDisturb
{
public:
    DoNotDisturb() { ++count; }
    ~DoNotDisturb() { --count; }
    DoNotDisturb(const DoNotDisturb&) = delete;
    DoNotDisturb& operator=(const DoNotDisturb&) = delete;

    static bool IsWished() { return count > 0; }

private:
    static inline int count = 0;
};
