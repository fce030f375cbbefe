/*
 * Sets config values as text and checks what the service makes of them as numbers, multipliers,
 * switches and names. The service holds its values statically, so the fixture forgets them after
 * each test; otherwise one test's values would reach the next.
 */
#include "game/backend/remote_config_service.h"

#include <gtest/gtest.h>

struct RemoteConfigTest : testing::Test
{
    ~RemoteConfigTest() override { RemoteConfigService::ForgetConfigValues(); }

    static void Set(const char* key, const char* text)
    {
        RemoteConfigService::SetRemoteConfigValue(key, RemoteConfigValue::FromRemote(text));
    }
};

TEST_F(RemoteConfigTest, AValueThatIsNoneLeavesTheReadersOwn)
{
    struct Case
    {
        const char* text;
        double number, multiplier;
    };
    // A text that is no finite number gives the reader's fallback, here 7, and the multiplier 1;
    // 1e999 is too large for a double and counts among these. A multiplier is also held between
    // 0.1 and 10: "-3" is read as the number -3 but as the multiplier 0.1, and "1e9" as 10.
    for (Case c : std::initializer_list<Case>{{"0.8", 0.8, 0.8},
                                              {"-3", -3, 0.1},
                                              {"0", 0, 0.1},
                                              {"1e9", 1e9, 10},
                                              {"1e999", 7, 1},
                                              {"NaN", 7, 1},
                                              {"many", 7, 1},
                                              {"", 7, 1}})
    {
        Set("roses", c.text);
        EXPECT_EQ(RemoteConfigService::Number("roses", 7), c.number) << c.text;
        EXPECT_EQ(RemoteConfigService::Multiplier("roses"), c.multiplier) << c.text;
    }
    EXPECT_EQ(RemoteConfigService::Multiplier("nobody set this"), 1);
    EXPECT_FALSE(RemoteConfigService::IsOn("nobody set this"));
}

TEST_F(RemoteConfigTest, DevelopersBeginWithWhatHoldsWithoutValues)
{
    // This value has to be gone after the defaults are loaded, which shows that they replace what
    // was set before.
    Set("difficulty_mission_cash_multiplier", "3");
    RemoteConfigService::LoadDebugDefaultConfigValues();
    EXPECT_EQ(RemoteConfigService::ConfigValues().size(), 9u);
    EXPECT_EQ(RemoteConfigService::Multiplier("difficulty_mission_cash_multiplier"), 1);
    EXPECT_TRUE(RemoteConfigService::IsOn("ads_interstitials_enabled"));
    EXPECT_FALSE(RemoteConfigService::IsOn("iap_price_gold_ultra"));
}

TEST_F(RemoteConfigTest, SwitchesAndNamesAreReadOnce)
{
    EXPECT_EQ(RemoteConfigService::No_Ads_Popup_Behaviour(), NoAdsPopupBehaviour::CityFourOnwards);
    Set("no_ads_popup_behaviour", "AnyAd");
    // A text that names no behaviour changes nothing: the one set before it stays, not the default
    // of the first check.
    Set("no_ads_popup_behaviour", "Whenever");
    EXPECT_EQ(RemoteConfigService::No_Ads_Popup_Behaviour(), NoAdsPopupBehaviour::AnyAd);
    // Only "1" switches on; other numbers and words count as off.
    for (auto [text, isOn] : {std::pair("1", true), {"0", false}, {"2", false}, {"yes", false}})
    {
        Set("city_shootouts_reset_health", text);
        EXPECT_EQ(RemoteConfigService::City_Shootouts_Reset_Health(), isOn) << text;
    }
}
