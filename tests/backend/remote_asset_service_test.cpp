/*
 * Starts a service provider with two test doubles and checks that a failed download is tried again
 * until everything has arrived. Shop names the addresses that it needs first, and Removal answers
 * the failure by replacing them with good ones, so that the next try can end. Both keep their data
 * in static members, since the provider is given only their classes. The second test checks how
 * sizes are written.
 */
#include "game/backend/remote_asset_service.h"

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/world.h"
#include "game/framework/services/service.h"

#include <gtest/gtest.h>

// Can't begin without its furniture.
class Shop : public Object, public IServiceStandard, public IPreDownloadRemoteAssets
{
public:
    static void Describe(Class<Shop>& c);
    void InitEssentials() override {}
    void InitFinal() override {}
    Task<std::vector<std::string>> GetPreDownloadAssetAddresses() override { co_return furniture; }

    static inline std::vector<std::string> furniture;
};

class Removal : public RemoteAssetService
{
public:
    static void Describe(Class<Removal>& c);
    // Nobody is there to read a popup, so this counts the failure and repairs the list. One
    // complaint at the end thus means one failed try and one that succeeded.
    Task<> ShowDownloadFailedPopup() override
    {
        ++complaints;
        Shop::furniture = {"street/lamp", "street/tree"};
        co_return;
    }

    static inline int complaints = 0;
};

DESCRIBE(Shop)
{
    c.Extends<IServiceStandard>();
    c.TestDouble();
}
DESCRIBE(Removal)
{
    c.Extends<IServiceAsync>();
    c.TestDouble();
}

TEST(RemoteAssetServiceTest, ItTriesUntilAllIsThere)
{
    FrameLoop loop;
    World world;
    Log::Capture log;
    ServiceProvider provider(New<GameSettings>(), false);
    provider.SetServiceTypes({&ClassOf<Shop>(), &ClassOf<Removal>()});
    Shop::furniture = {"street/lamp", "street/nothing"};
    // The start can't finish before the loop runs frames, hence the check that it is still under
    // way.
    const Task<> start = provider.InitServicesAsync();
    EXPECT_FALSE(start.IsDone());
    loop.Run(5);
    ASSERT_TRUE(start.IsDone());
    start.Result();

    const auto& removal = Service::Get<Removal>();
    EXPECT_EQ(Removal::complaints, 1);
    EXPECT_TRUE(log.Has(Severity::Error, "street/nothing"));
    EXPECT_EQ(removal.PercentComplete(), 1);
    EXPECT_GT(removal.DownloadSize(), 0);
    EXPECT_EQ(removal.AmountDownloaded(), removal.DownloadSize());
    const std::string size = RemoteAssetService::BytesToString(removal.DownloadSize());
    EXPECT_EQ(removal.LoadingScreenMessage(), Format("Downloading Content {0} / {0}...", size));
}

TEST(RemoteAssetServiceTest, SizesHaveTheUnitThatFits)
{
    // 600 is already written in kb, as 600 / 1024 = 0.59, while 512 stays in bytes. 3 << 40 is 3 *
    // 1024 gb, so a size beyond that unit gets a longer number, not a larger unit.
    for (auto [bytes, text] : {std::pair(std::int64_t(512), "512.0 bytes"),
                               {600, "0.6 kb"},
                               {1536, "1.5 kb"},
                               {std::int64_t(3) << 40, "3,072.0 gb"}})
        EXPECT_EQ(RemoteAssetService::BytesToString(bytes), text);
}
