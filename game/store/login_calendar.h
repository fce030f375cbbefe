#pragma once

#include "game/store/login_rewards.h"

#include <glm/vec2.hpp>
#include <optional>

struct UserCoreData;

// The rules of a calendar of presents: one a day, in order. A day that the player misses costs him nothing.
class LoginCalendar
{
public:
    static LoginCalendar& FirstWeek(); // the same for everybody, each once
    static LoginCalendar& Month();     // drawn when it begins. After the last day the next one begins

    bool HasRewardsLeftToAttain() const { return RewardsClaimed() < TotalRewardsCount(); }
    bool IsRewardNowClaimable() const;

    int RewardsClaimed() const;
    virtual int TotalRewardsCount() const = 0;
    virtual const LoginReward& RewardOf(int day) = 0;

    // Pays the next day's, which flies from there.
    void ClaimReward(std::optional<glm::vec2> from);

protected:
    // What differs between the calendars
    struct Record
    {
        const char* name; // in reports
        std::vector<int> UserCoreData::*claimed;
        std::int64_t UserCoreData::*timeLastClaimed;
    };
    explicit LoginCalendar(const Record& record) : record(record) {}
    virtual ~LoginCalendar() = default;
    virtual int NumberOf(int day) = 0; // what the save calls its reward
    virtual void OnLastDay() {}

private:
    const Record record;
};

// For developers: so many days of the month are over.
void SetLoginReward(int daysClaimed);
