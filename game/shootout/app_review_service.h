#pragma once

// Asks the player once on each device what he thinks of the game, by way of the platform's store.
class AppReviewService
{
public:
    static bool PromptReviewSeen(); // also in vain
    static void PromptAppReview();
};
