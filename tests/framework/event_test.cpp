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
    void OnShop(const AnyValue&, const ShopOpened&) { Hear(); }
    void OnText(const AnyValue&) { Hear(); }
    void Die() { MarkDestroyed(); }

    std::function<void()> firstTime;

private:
    void Hear()
    {
        heard += name;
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
        EventManager::Init();
        for (char name : {'A', 'B', 'C', 'D', 'E'})
            neighbours.push_back(New<Neighbour>(name, heard));
        for (char name : {'A', 'B', 'C', 'D'})
            Listen(name);
    }
    ~Events() override { EventManager::Init(); }

    EventListeners<ShopOpened>::Listener Of(char name)
    {
        return {neighbours[size_t(name - 'A')].Get(), &Neighbour::OnShop};
    }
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

    std::string heard;
    std::vector<Ref<Neighbour>> neighbours;
};

TEST_F(Events, ListenersMayComeAndGoDuringARound)
{
    struct
    {
        char who;
        std::function<void()> does;
        const char* heard;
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
    EXPECT_EQ(Fire(), "ABCD");

    heard.clear();
    EXPECT_THROW(EventManager::Fire(ShopOpened(), nullptr), ArgumentError);
    EXPECT_THROW(EventManager::Listen<ShopOpened>(Callback<void()>()), ArgumentError);
    EXPECT_THROW(EventManager::Listen<ShopOpened>(EventListeners<ShopOpened>::Listener()), ArgumentError);
    EXPECT_EQ(heard, "");
}

TEST_F(Events, AListenerWithoutArgumentsIsANewOneEachTime)
{
    int calls = 0;
    Callback<void()> count = [&] { ++calls; };
    EventManager::Listen<ShopOpened>(count);
    EventManager::Listen<ShopOpened>(count);
    Fire();
    EXPECT_EQ(calls, 2);
}

TEST_F(Events, TheDestroyedHearNothing)
{
    Neighbour* owner = neighbours[1].Get();
    EventManager::Listen<ShopOpened>({owner, [&](const AnyValue&, const ShopOpened&) { heard += 'x'; }});
    EventManager::Listen<ShopOpened>({owner, [&] { heard += 'y'; }});
    EXPECT_EQ(Fire(), "ABCDxy");

    owner->Die();
    EXPECT_EQ(Fire(), "ACD");
    Listen('E');
    EXPECT_EQ(Fire(), "ACDE");
}

TEST_F(Events, TextsHaveListenersWhoMustNotChangeMeanwhile)
{
    auto of = [&](char name)
    { return EventManager::TextListener(neighbours[size_t(name - 'A')].Get(), &Neighbour::OnText); };
    struct
    {
        std::function<void()> does;
        bool changes;
    } cases[] = {
        {[&] { EventManager::Listen("OnShop", of('E')); }, true},
        {[&] { EventManager::RemoveListener("OnShop", of('A')); }, true},
        {[&] { EventManager::RemoveAllListeners("OnShop"); }, true},
        {[&] { EventManager::Listen("OnShop", of('B')); }, false}, // is there already
        {[&] { EventManager::RemoveListener("OnShop", of('E')); }, false},
        {[&] { EventManager::Listen("OnFire", of('E')); }, false},
    };
    for (auto& test : cases)
    {
        EventManager::Init();
        heard.clear();
        for (char name : {'A', 'B', 'B'})
            EventManager::Listen("OnShop", of(name));
        neighbours[0]->firstTime = test.does;
        if (test.changes)
            EXPECT_THROW(EventManager::Fire("OnShop"), InvalidOperationError);
        else
            EventManager::Fire("OnShop");
        EXPECT_EQ(heard, test.changes ? "A" : "AB");
    }

    EventManager::Fire("OnNobodyListens");
    EXPECT_THROW(EventManager::Fire(" "), ArgumentError);
    EXPECT_THROW(EventManager::Listen("", of('A')), ArgumentError);
    EXPECT_THROW(EventManager::Listen("OnShop", nullptr), ArgumentError);
}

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
