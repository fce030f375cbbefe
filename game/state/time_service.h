#pragma once

#include "engine/core/class_info.h"
#include "engine/core/date_time.h"
#include "engine/device/http.h"
#include "engine/scene/curve.h"
#include "game/backend/remote_settings_asset.h"
#include "game/framework/helpers/any_value.h"
#include "game/framework/services/quillton_behaviour.h"
#include "game/framework/services/service_kinds.h"

class OfflineEarningsSettings;
struct OfflineTimeEvent;

// The game's clock, in step with a time server, and how fast time passes: nobody else sets the engine's time scale. It
// also tells how long the player was away, and sees to it that he is paid for that.
class TimeService : public QuilltonBehaviour, public IServiceAsync, public ILoadingScreenService
{
public:
    static void Describe(Class<TimeService>& c);
    TimeService();

    // The time everywhere in the game. Between two answers of the server it follows the frames.
    DateTime TimeUTC() const;
    TimeSpan TimeSinceEpoch() const; // since 1970
    double TimeSinceEpoch_Seconds() const { return TimeSinceEpoch().TotalSeconds(); }
    std::int64_t TimeSinceEpoch_Ticks() const { return TimeSinceEpoch().ticks; }
    TimeSpan TimeUntilMidnight() const; // more than nothing, at most a day
    bool IsToday(DateTime moment) const { return moment.Date() == TimeUTC().Date(); }
    bool IsFirstToday(const std::string& what) const; // nobody has asked for it today; the save notes the day

    Task<> PollServerTime_UTC(); // a failure is logged, and the clock goes on from the last answer
    void NotePresence();         // the save knows that he plays at this moment

    // How fast time passes. The game sets it here: for pauses, fights and slow motion.
    static constexpr float TIMESCALE_PAUSED = 0;
    static constexpr float TIMESCALE_UNPAUSED = 1;
    void SetTimeScale(float timeScale);
    void SetShootoutTimeScale(float timeScale);         // the speed that the player chose for fights
    void StartSloMoEffect(Curve curve, float duration); // of time scale over seconds; it ends at 1, and that stays
    bool slowMoActive() const { return slowMoTimer < slowMoDuration; }

    struct PauseRequest
    {
        bool ShouldPause = false;
    };

    // On top of that counts the multiplier, which developers set, and the run of the automated player. One that is
    // written here counts from the next change of the time scale on.
    bool DebugTimeActive = false;
    float DebugTimeMultiplier = 1;
    float DebugSpeed() const { return DebugTimeActive ? DebugTimeMultiplier : 1; }
    void ToggleDebugTime();
    void SetDebugTimeMultiplier(float multiplier, bool forceActivate);
    // From then on the game has a clock of its own, which the back end follows, too, and passes as fast as the game.
    // While the camera travels to another city the skip waits, and reports no offline time.
    void SkipTime(TimeSpan timeToSkip, bool showOfflineEarnings);

    Task<> InitEssentials() override;
    Task<> InitFinal() override;
    void UpdateScript() override;
    std::string EssentialsLoadingMessage() const override { return "Synchronising Clock..."; }
    std::string FinalLoadingMessage() const override { return EssentialsLoadingMessage(); }
    std::string LoadingScreenMessage() const override { return EssentialsLoadingMessage(); }
    float PercentComplete() const override { return lastTimeRequest.Progress(); }

    Ref<OfflineEarningsSettings> offlineSettings;
    float timePollDuration_Seconds = 60;

    TimeSpan LastTimeAway() const { return lastTimeAway; } // before he came back; none if it was short

private:
    void TakeServerTime(const HttpResponse& response);
    void AdvanceSlowMotion();
    void AdvancePollCountdown();
    void WatchDeviceClock();
    void ApplySkip(TimeSpan timeToSkip);
    void HandlePauseRequest(const PauseRequest& request);
    void OnCityTransitionComplete();

    // The time away (time_away.cpp)
    void ListenForReturns();
    void QueryLogin();
    void OnCityChanged();
    bool HasArrived() const;
    void CheckForNewDay();
    void EndAbsence(DateTime since);
    void OnClockMoved(DateTime before);
    void ShowLedger();
    void OnOfflineTime(const OfflineTimeEvent& event);

    DateTime cachedTimeUTC; // the server's last answer
    double cachedAt;        // and when it came, in real time since the start
    float timePollTimer = 0;
    Task<> timePollTask;
    HttpRequest lastTimeRequest;
    std::int64_t lastDeviceTime;
    bool hasStoodStill = false; // since the last poll began
    bool isLoggedIn = false;
    int arrivedIn = -1; // the save with which he has reached his city since then
    TimeSpan lastTimeAway;

    float unscaledTime = TIMESCALE_UNPAUSED; // the time scale without the developers' multiplier
    float shootoutTimeScale = 1;
    bool isPaused = false;
    Curve slowMoCurve;
    float slowMoTimer = 0;
    float slowMoDuration = 0;

    std::vector<TimeSpan> waitingSkips;
};

// What the city pays for the time that the player was away.
class OfflineEarningsSettings : public RemoteSettingsAsset
{
public:
    static void Describe(Class<OfflineEarningsSettings>& c);

    TimeSpan TimeBeforeReset() const { return TimeSpan::FromMinutes(minutesAwayForReset); }
    TimeSpan TimePerCapo() const { return TimeSpan::FromMinutes(minutesPerCapo); }

    float minutesAwayForReset = 15; // the least time away that pays
    float adMultiplier = 3;         // for watching an advertisement
    float premiumMultiplier = 4;    // for gold
    double premiumMultiplierCost = 30;
    float minutesPerCapo = 15; // each hired capo makes up for so much
};
