/*
 * Checks purchases for game currencies, things with a number of uses, and scripts and functions
 * called by name. The constructor writes balances straight into the account, and the tests then go
 * through the calls a game makes. Refusals are checked twice over: by their code, and by an
 * inventory that is the same as before.
 */
#include "engine/device/bytes.h"
#include "game/server/back_end_operations.h"
#include "tests/server/back_end_test.h"

class PlayerItemsTest : public BackEndTest
{
protected:
    PlayerItemsTest()
    {
        const Json signedIn = SignIn("desk");
        ticket = signedIn["Ticket"].AsText();
        Account account = Accounts::Get(signedIn["AccountId"].AsText());
        account.balances = {{"GD", 50}, {"CU", 1000}};
        account.statistics = {{"isDev", 1}};
        // Saving is a task that needs frames, so it is awaited here; the tests must find the
        // balances in place.
        Await(Accounts::Save(account, nullptr));
    }

    std::string Run(const std::string& script, Json::Members arguments)
    {
        return CodeOf("RunScript", {{"FunctionName", script}, {"FunctionParameter", Json(std::move(arguments))}},
                      ticket);
    }
    std::string Buy(const std::string& item, const std::string& currency, std::int64_t amount)
    {
        return Run("PurchaseItem", {{"itemId", item}, {"currencyCode", currency}, {"amount", amount}});
    }
    Json Owned() { return Call("Inventory", {}, ticket); }

    std::string ticket;
};

TEST_F(PlayerItemsTest, PurchasesCostWhatTheCatalogueSays)
{
    // The caller's price of 0 is ignored: the box costs 5, which leaves 45 of 50 GD. Two coins at
    // 400 take CU from 1000 to 200. Each coin is an entry of its own with 3 uses, so there are
    // three entries.
    EXPECT_EQ(CodeOf("BuyItem", {{"ItemId", "cigar_box"}, {"VirtualCurrency", "GD"}, {"Price", 0}}, ticket), "OK");
    EXPECT_EQ(Buy("lucky_coin", "CU", 2), "OK");
    Json owned = Owned();
    EXPECT_EQ(owned["VirtualCurrency"].Dump(), R"({"CU":200,"GD":45})");
    ASSERT_EQ(owned["Inventory"].Elements().size(), 3u);
    EXPECT_EQ(owned["Inventory"].Elements()[0]["ItemId"], "cigar_box");
    EXPECT_EQ(owned["Inventory"].Elements()[1]["RemainingUses"], 3);

    const std::string before = owned.Dump();
    // One more coin needs 400 of the 200 CU left, and ten boxes need 50 of the 45 GD. The box has
    // no price in CU. Amounts below one and the huge one are refused as "ItemNotFound", before
    // price times amount could overflow or turn a cost into a gain.
    struct
    {
        const char *item, *currency;
        std::int64_t amount;
        const char* refusal;
    } cases[] = {
        {"lucky_coin", "CU", 1, "InsufficientFunds"},   {"cigar_box", "GD", 10, "InsufficientFunds"},
        {"cigar_box", "CU", 1, "ItemNotFound"},         {"gold_tooth", "GD", 1, "ItemNotFound"},
        {"cigar_box", "GD", 0, "ItemNotFound"},         {"cigar_box", "GD", -5, "ItemNotFound"},
        {"cigar_box", "GD", INT64_MAX, "ItemNotFound"},
    };
    for (const auto& [item, currency, amount, refusal] : cases)
        EXPECT_EQ(Buy(item, currency, amount), refusal) << item << " " << currency << " " << amount;
    EXPECT_EQ(Owned().Dump(), before);
}

TEST_F(PlayerItemsTest, ThingsAreUsedUpAllOrNone)
{
    Buy("lucky_coin", "GD", 2);
    auto idOf = [&](size_t item) { return Owned()["Inventory"].Elements()[item]["ItemInstanceId"].AsText(); };
    auto use = [&](const std::string& id, std::int64_t count) {
        return CodeOf("ConsumeItem", {{"ItemInstanceId", id}, {"ConsumeCount", count}}, ticket);
    };
    auto entry = [](const std::string& id, int count) {
        return Json(Json::Members{{"itemInstanceId", id}, {"count", count}});
    };

    // The ids are taken before anything is used up, since idOf asks anew each time and positions
    // shift when a thing goes.
    const std::string first = idOf(0), second = idOf(1);
    EXPECT_EQ(use(first, 1), "OK");
    // One of three uses is gone, so 3 is just one too many. The extremes would overflow a careless
    // subtraction.
    for (std::int64_t count : {std::int64_t(3), std::int64_t(0), std::int64_t(-1), INT64_MIN, INT64_MAX})
        EXPECT_EQ(use(first, count), "NoRemainingUses") << count;
    EXPECT_EQ(use("no such thing", 1), "ItemNotFound");
    // The first entry alone would be fine, but the second asks for 4 of 3 uses. Had the first been
    // taken anyway, the same request for it below would fail.
    EXPECT_EQ(Run("RevokeItems", {{"items", Json::Array{entry(first, 2), entry(second, 4)}}}), "NoRemainingUses");
    EXPECT_EQ(Owned()["Inventory"].Elements().size(), 2u);
    EXPECT_EQ(Run("RevokeItems", {{"items", Json::Array{entry(first, 2), entry(second, 1)}}}), "OK");
    ASSERT_EQ(Owned()["Inventory"].Elements().size(), 1u);
    // The first thing had 2 uses left and is gone at 0; the second keeps 3 - 1.
    EXPECT_EQ(Owned()["Inventory"].Elements()[0]["RemainingUses"], 2);
}

TEST_F(PlayerItemsTest, ScriptsAndFunctionsAreFoundByName)
{
    const std::string friendId = SignIn("couch")["AccountId"].AsText();
    EXPECT_EQ(Run("SendFriendRequest", {{"friendId", friendId}}), "OK");
    EXPECT_EQ(Run("SendFriendRequest", {{"friendId", "nobody"}}), "AccountNotFound");
    EXPECT_EQ(Run("OpenTheVault", {}), "ScriptNotFound");

    Json baked = Call("RunFunction", {{"FunctionName", "BakeInventoryToSaveData_1_4_0"}}, ticket);
    // The function's answer is a text that holds JSON, so it is parsed once more.
    const Json dictionary = Json::Parse(baked.AsText()); // as saves are: one text in Base64
    ASSERT_EQ(dictionary.All().size(), 1u);
    EXPECT_EQ(Bytes::FromBase64(dictionary.All()[0].second.AsText()), R"({"SaveSync":"[]"})");
    // The last name would lead back to a real function if it were used as a path.
    for (const char* name : {"", "Nonsense", "../../../README", "../functions/BakeInventoryToSaveData_1_4_0"})
        EXPECT_EQ(CodeOf("RunFunction", {{"FunctionName", name}}, ticket), "FunctionNotFound") << name;

    Json statistics = Call("Statistics", {{"Names", Json::Array{"isDev", "height"}}}, ticket);
    // A statistic the account doesn't have is left out, not given as 0.
    EXPECT_EQ(statistics.Dump(), R"({"isDev":1})");
}
