/*
 * Sends the platform's review request at most once, remembered by a flag in the preferences, and
 * logs how it went.
 */
#include "game/shootout/app_review_service.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/device/preferences.h"
#include "game/records/global_state.h"
#include "game/server/back_end.h"
#include "game/server/platform_store.h"

static constexpr std::string_view seenKey = "_reviewScene";

bool AppReviewService::PromptReviewSeen()
{
    return BalanceBot::IsBalanceBotRunning || Preferences::GetInt(seenKey) == 1;
}

static Task<> AskForReview()
{
    Log::Info("Requesting review flow");
    try
    {
        co_await PlatformStore::AskForReview();
        Log::Info("App review launch completed");
    }
    catch (const BackEndError& error)
    {
        Log::Error(Format("Error requesting review flow: {0}", error.code));
    }
}

void AppReviewService::PromptAppReview()
{
    if (PromptReviewSeen())
        return;
    // Saved before the request starts, so one that fails is not repeated.
    Preferences::SetInt(seenKey, 1);
    Preferences::Flush();
    Log::Info("Prompting for app review");
    // Nobody waits for the task, so AskForReview catches the store's BackEndError itself.
    AskForReview().Forget();
}
