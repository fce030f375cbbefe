#pragma once

#include "engine/core/enum_names.h"
#include "engine/core/signal.h"
#include "engine/loop/task.h"
#include "game/framework/helpers/component_singleton.h"

ENUM(ConsentState, Unknown, Restricted, Denied, Authorized);

// A question that the player answers with yes or no.
class IConfirmationDialog
{
public:
    virtual ~IConfirmationDialog() = default;
    virtual bool ShowDialog(Callback<void()> confirm, Callback<void()> decline) = 0; // false when it can't be shown
};

// Whether the player lets the reports follow him. The answer stays on this device; until he has given one it is no.
class TrackingConsent : public ComponentSingleton<TrackingConsent>
{
public:
    static void Describe(Class<TrackingConsent>& c);

    ConsentState GetConsentState() const;
    Task<ConsentState> PollTrackingConsent(); // asks him when the answer was forgotten

    void ConfirmTracking();
    void DeclineTracking();
    void RequestConsent();

private:
    Ref<IConfirmationDialog> inGamePrompt;
    bool isAsking = false;
};

// Whether this device is one of the game's developers'. A server has the list.
class DebugAdID
{
public:
    static bool IsDebugUser() { return isDebugUser; } // false until the list has said so
    static Task<bool> SearchDebugUser();              // asks the server until it has answered once

    // Whether a developer has pressed this key in this frame. While he writes into a field, letters are letters.
    static bool WasKeyPressed(std::string_view key);

    static inline bool HasCheckedForDebugUsers = false; // whether the server answered or not
    static inline Signal<> onDebugIdUpdated;            // at the end of each look-up

private:
    static inline bool isDebugUser = false;
    static inline bool didErrorLastAttempt = false;
};
