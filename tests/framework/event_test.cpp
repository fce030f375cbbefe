/*
 * Checks EventManager, which passes events to listeners either by their type or by a text.
 * Neighbours A to E add to one shared string when they hear something, so a text such as "ABCD"
 * shows who heard and in which order. A neighbour can also do something the first time, which lets
 * the tests change the listeners, throw or fire again in the middle of a round. The two kinds
 * differ there: typed events allow changes during a round, texts refuse them. At the end AnyValue
 * is tested, which carries the sender.
 */
#include "game/framework/events/event_manager.h"

#include <gtest/gtest.h>

struct ShopOpened
{
    int street = 0;
};

// Writes down when it hears an event, and does something the first time.
class Neighbour : public Object
{
public:
    Neighbour(char name, std::string& heard) : name(name), heard(heard) {}
    void OnShop() { Hear(); }
    // Fire sends street 3, so this listener shows up as a "3".
    void OnShopIn(const ShopOpened& shop) { heard += std::to_string(shop.street); }
    // Writes the name of the sender, not its own.
    void OnShopOf(const AnyValue& sender, const ShopOpened&) { heard += sender.As<Neighbour>()->name; }
    void OnTextOf(const AnyValue& sender) { heard += sender.As<Neighbour>()->name; }
    void Die() { MarkDestroyed(); }

    std::function<void()> firstTime;

private:
    void Hear()
    {
        heard += name;
        // Taken out before it runs, so that an action which fires the same event again doesn't
        // start itself without end.
        if (auto act = std::exchange(firstTime, nullptr))
            act();
    }
    char name;
    std::string& heard;
};

class Events : public testing::Test
{
protected:
    Events()
    {
        // The listeners are shared by all tests, so each starts and ends with none. E exists but
        // doesn't listen yet.
        EventManager::Init();
        for (char name : {'A', 'B', 'C', 'D', 'E'})
            neighbours.push_back(New<Neighbour>(name, heard));
        for (char name : {'A', 'B', 'C', 'D'})
            Listen(name);
    }
    ~Events() override { EventManager::Init(); }

    // Makes a new callback each time; it is matched by object and method, so RemoveListener finds
    // what Listen was given.
    Callback<void()> Of(char name) { return {neighbours[size_t(name - 'A')].Get(), &Neighbour::OnShop}; }
    void Listen(char name) { EventManager::Listen<ShopOpened>(Of(name)); }
    void Leave(const char* names)
    {
        for (; *names; ++names)
            EventManager::RemoveListener<ShopOpened>(Of(*names));
    }
    std::string Fire()
    {
        heard.clear();
        EventManager::Fire(ShopOpened{3}, neighbours[0]);
        return heard;
    }

    // Declared before the neighbours, who refer to it, and so destroyed after them.
    std::string heard;
    std::vector<Ref<Neighbour>> neighbours;
};

// When a listener leaves, the round steps back one place, but not past the start. If B removes A,
// B moves to the front, and C comes next without being skipped. A newcomer at the end is still
// heard in the same round. An event fired by B runs completely before the outer round goes on with
// C and D: "AB", "ABCD", "CD".
TEST_F(Events, ListenersMayComeAndGoDuringARound)
{
    struct
    {
        char who;
        std::function<void()> does;
        const char* heard;
        // A second round shows who is still registered once the action is used up.
        const char* nextTime;
    } cases[] = {
        {'A', [&] { Listen('A'); }, "ABCD", "ABCD"}, // heard once all the same
        {'A', [&] { Leave("A"); }, "ABCD", "BCD"},
        {'B', [&] { Leave("A"); }, "ABCD", "BCD"},
        {'A', [&] { Leave("C"); }, "AABD", "ABD"}, // steps back although nobody before it went
        {'A', [&] { Leave("ABC"); }, "AD", "D"},
        {'D', [&] { Leave("ABCD"); }, "ABCD", ""},
        {'A', [&] { Listen('E'); }, "ABCDE", "ABCDE"},
        {'B', [&] { EventManager::Init(); }, "AB", ""},
        {'B', [&] { EventManager::Fire(ShopOpened(), neighbours[0]); }, "ABABCDCD", "ABCD"},
    };
    for (auto& test : cases)
    {
        EventManager::Init();
        for (char name : {'A', 'B', 'C', 'D'})
            Listen(name);
        neighbours[size_t(test.who - 'A')]->firstTime = test.does;
        EXPECT_EQ(Fire(), test.heard);
        EXPECT_EQ(Fire(), test.nextTime) << "after " << test.heard;
    }
}

TEST_F(Events, AnErrorEndsTheRoundAndReachesTheFirer)
{
    neighbours[1]->firstTime = [] { throw Error("a broken window"); };
    EXPECT_THROW(Fire(), Error);
    EXPECT_EQ(heard, "AB");
    // The error leaves nothing behind: all four still listen, and the next round is complete.
    EXPECT_EQ(Fire(), "ABCD");

    heard.clear();
    // A typed event needs a sender, while a text may be fired without one.
    EXPECT_THROW(EventManager::Fire(ShopOpened(), nullptr), ArgumentError);
    EXPECT_THROW(EventManager::Listen<ShopOpened>(Callback<void()>()), ArgumentError);
    EXPECT_THROW(EventManager::Listen<ShopOpened>(Callback<void(const ShopOpened&)>()), ArgumentError);
    EXPECT_THROW(EventManager::Listen<ShopOpened>(Callback<void(const AnyValue&, const ShopOpened&)>()), ArgumentError);
    EXPECT_EQ(heard, "");
}

// A listener may take sender and event, the event alone or nothing, and for texts the sender or
// nothing. Each form is registered twice and must be heard once and be removable by itself. In
// "A3Bx", A is the sender's name, 3 the street, B the listener's own name and x the lambda.
TEST_F(Events, ListenersLeaveOutWhatTheyDoNotNeed)
{
    Neighbour* own = neighbours[1].Get();
    // Kept in a variable, since the same callback is needed again to remove it.
    const Callback<void()> lambda = [&] { heard += 'x'; };
    EventManager::Init();
    for (int i = 0; i < 2; ++i) // each is heard once all the same
    {
        EventManager::Listen<ShopOpened>({own, &Neighbour::OnShopOf});
        EventManager::Listen<ShopOpened>({own, &Neighbour::OnShopIn});
        EventManager::Listen<ShopOpened>({own, &Neighbour::OnShop});
        EventManager::Listen<ShopOpened>(lambda);
        EventManager::Listen("OnShop", {own, &Neighbour::OnTextOf});
        EventManager::Listen("OnShop", {own, &Neighbour::OnShop});
        EventManager::Listen("OnShop", lambda);
    }
    EXPECT_EQ(Fire(), "A3Bx");
    // Fired directly, so heard isn't cleared and the new letters follow the old ones.
    EventManager::Fire("OnShop", neighbours[0]);
    EXPECT_EQ(heard, "A3BxABx");

    EventManager::RemoveListener<ShopOpened>({own, &Neighbour::OnShopOf});
    EXPECT_EQ(Fire(), "3Bx");
    EventManager::RemoveListener<ShopOpened>({own, &Neighbour::OnShopIn});
    EventManager::RemoveListener<ShopOpened>({own, &Neighbour::OnShop});
    EXPECT_EQ(Fire(), "x");
    EventManager::RemoveListener<ShopOpened>(lambda);
    EventManager::RemoveListener("OnShop", {own, &Neighbour::OnTextOf});
    EventManager::RemoveListener("OnShop", {own, &Neighbour::OnShop});
    EventManager::RemoveListener("OnShop", lambda);
    EventManager::Fire("OnShop", neighbours[0]);
    EXPECT_EQ(Fire(), "");
}

TEST_F(Events, TheDestroyedHearNothing)
{
    Neighbour* owner = neighbours[1].Get();
    // The lambda is tied to an owner and falls silent with him, though it doesn't use him.
    EventManager::Listen<ShopOpened>({owner, [&](const AnyValue&, const ShopOpened&) { heard += 'x'; }});
    EventManager::Listen<ShopOpened>({owner, [&] { heard += 'y'; }});
    EXPECT_EQ(Fire(), "ABCDxy");

    owner->Die();
    EXPECT_EQ(Fire(), "ACD");
    Listen('E');
    EXPECT_EQ(Fire(), "ACDE");
}

// A real change to the list that is being told ends the round with an error after A. Adding who is
// there, removing who isn't and changing the list of another text change nothing in it, so B is
// still heard.
TEST_F(Events, TextsHaveListenersWhoMustNotChangeMeanwhile)
{
    struct
    {
        std::function<void()> does;
        bool changes;
    } cases[] = {
        {[&] { EventManager::Listen("OnShop", Of('E')); }, true},
        {[&] { EventManager::RemoveListener("OnShop", Of('A')); }, true},
        {[&] { EventManager::RemoveAllListeners("OnShop"); }, true},
        {[&] { EventManager::Listen("OnShop", Of('B')); }, false}, // is there already
        {[&] { EventManager::RemoveListener("OnShop", Of('E')); }, false},
        {[&] { EventManager::Listen("OnFire", Of('E')); }, false},
    };
    for (auto& test : cases)
    {
        EventManager::Init();
        heard.clear();
        // The second B is ignored, which is why "AB" is the full round.
        for (char name : {'A', 'B', 'B'})
            EventManager::Listen("OnShop", Of(name));
        neighbours[0]->firstTime = test.does;
        if (test.changes)
            EXPECT_THROW(EventManager::Fire("OnShop"), InvalidOperationError);
        else
            EventManager::Fire("OnShop");
        EXPECT_EQ(heard, test.changes ? "A" : "AB");
    }

    // A text without listeners is no error, but a blank one is.
    EventManager::Fire("OnNobodyListens");
    EXPECT_THROW(EventManager::Fire(" "), ArgumentError);
    EXPECT_THROW(EventManager::Listen("", Of('A')), ArgumentError);
    EXPECT_THROW(EventManager::Listen("OnShop", Callback<void()>()), ArgumentError);
    EXPECT_THROW(EventManager::Listen("OnShop", Callback<void(const AnyValue&)>()), ArgumentError);
}

// As gives null for another type instead of converting, so 7 is not a bool, while a base class is
// accepted. A destroyed object is no longer handed out, though the value itself still counts as
// set.
TEST(AnyValue, IsAskedForTheExpectedType)
{
    std::string heard;
    auto neighbour = New<Neighbour>('A', heard);
    AnyValue object = neighbour, text = "Brooklyn", number = 7, none;
    EXPECT_EQ(object.As<Neighbour>(), neighbour.Get());
    EXPECT_EQ(object.As<Object>(), neighbour.Get());
    EXPECT_FALSE(object.As<int>());
    EXPECT_EQ(*text.As<std::string>(), "Brooklyn");
    EXPECT_EQ(*number.As<int>(), 7);
    EXPECT_FALSE(number.As<bool>());
    EXPECT_FALSE(none);
    EXPECT_FALSE(AnyValue(Ref<Neighbour>()));

    neighbour->Die();
    EXPECT_FALSE(object.As<Neighbour>());
    EXPECT_TRUE(object) << "a sender may say goodbye";
}
