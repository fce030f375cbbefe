/*
 * Checks how references, callbacks and signals behave when objects are destroyed or freed.
 * Destroying makes a Ref read as null at once, but the memory stays until the last Ref lets go.
 * Callbacks and signals hold no such share: they skip an object that is destroyed or gone. The
 * listeners note each call in a list that the test owns, which must outlive them.
 */
#include "engine/core/errors.h"
#include "engine/core/signal.h"

#include <gtest/gtest.h>

class Listener : public Object
{
public:
    explicit Listener(std::vector<std::string>& calls) : calls(calls) { ++alive; }
    ~Listener() override { --alive; }
    void Hear(int value) { calls.push_back("hear " + std::to_string(value)); }
    // Changes the signal's list from inside the signal's own call. The signal member must be set
    // before this runs.
    void HearAndLeave(int)
    {
        calls.push_back("leave");
        signal->Remove(this, &Listener::HearAndLeave);
        signal->Add(this, &Listener::Hear);
    }
    void Destroy() { MarkDestroyed(); }

    int level = 3;
    Signal<int>* signal = nullptr;
    std::vector<std::string>& calls;
    // Counts the objects still in memory, destroyed or not, since only constructor and destructor
    // change it.
    static inline int alive = 0;
};

TEST(Ref, DestroyedReadsAsMissingWhileItsFieldsStay)
{
    std::vector<std::string> calls;
    Ref<Listener> ref = New<Listener>(calls);
    Ref<Object> same = ref;
    EXPECT_TRUE(ref);
    ref->Destroy();
    EXPECT_FALSE(ref);
    EXPECT_TRUE(ref == nullptr);
    EXPECT_EQ(ref->level, 3);
    // The second Ref still holds the object, so it is freed only when that one is cleared too.
    ref = nullptr;
    EXPECT_EQ(Listener::alive, 1);
    same = nullptr;
    EXPECT_EQ(Listener::alive, 0);
    EXPECT_THROW(ref->level = 1, InvalidOperationError);
}

static int Twice(int value)
{
    return value * 2;
}
static int Half(int value)
{
    return value / 2;
}

// A part of a class that is no Object by itself, and not its first one.
struct Counter
{
    virtual ~Counter() = default;
    virtual int Count(int) = 0;
    int Counted() const { return counted; }
    int counted = 0;
};
// Counter is the second base, so its part lies at another address than the object, and a callback
// to one of its methods has to allow for that.
struct CountingListener : Listener, Counter
{
    using Listener::Listener;
    int Count(int value) override { return counted += value; }
};

TEST(Callback, IsTheObjectAndItsMethod)
{
    std::vector<std::string> calls;
    auto a = New<Listener>(calls), b = New<Listener>(calls);
    using Call = Callback<void(int)>;
    EXPECT_EQ(Call(a.Get(), &Listener::Hear), Call(a.Get(), &Listener::Hear));
    EXPECT_FALSE(Call(a.Get(), &Listener::Hear) == Call(b.Get(), &Listener::Hear));
    EXPECT_FALSE(Call(a.Get(), &Listener::Hear) == Call(a.Get(), &Listener::HearAndLeave));
    Call lambda = [](int) {};
    Call copy = lambda;
    EXPECT_EQ(lambda, copy);
    // Lambdas are equal only as copies of one callback; two written alike are not.
    EXPECT_FALSE(lambda == Call([](int) {}));
    EXPECT_FALSE(Call(static_cast<Listener*>(nullptr), &Listener::Hear));

    using Sum = Callback<int(int)>;
    EXPECT_EQ(Sum(Twice), Sum(&Twice));
    EXPECT_FALSE(Sum(Twice) == Sum(Half));
    EXPECT_EQ(Sum(Twice)(4), 8);
    // An empty callback may be called and returns the default of its type.
    EXPECT_EQ(Sum()(4), 0);
}

TEST(Callback, CallsAnyPartOfAnObjectAsLongAsItLives)
{
    std::vector<std::string> calls;
    auto object = New<CountingListener>(calls);
    // Both reach the same override, one through the class and one through its Counter part, so
    // they add to one total: 2, then 2 + 3.
    Callback<int(int)> count(object.Get(), &CountingListener::Count), part(object.Get(), &Counter::Count);
    Callback<int()> counted(object.Get(), &Counter::Counted);
    EXPECT_EQ(count(2), 2);
    EXPECT_EQ(part(3), 5);
    EXPECT_EQ(counted(), 5);
    object->Destroy();
    EXPECT_FALSE(part);
    // A call on the destroyed object returns 0 and doesn't run, so the total stays 5.
    EXPECT_EQ(part(3), 0);
    EXPECT_EQ(object->counted, 5);
    object = nullptr;
    EXPECT_EQ(counted(), 0);
}

TEST(Callback, MayRemoveItselfWhileItRuns)
{
    // Kept on the heap, the captured copy would be freed with the lambda. If clearing the callback
    // freed the lambda at once, the line after it would read dead memory.
    const std::string text = "too long to lie inside of the string itself";
    std::string heard;
    Callback<void()> call;
    call = [&, own = text]
    {
        call = nullptr;
        heard = own;
    };
    call();
    EXPECT_EQ(heard, text);
    EXPECT_FALSE(call);
}

TEST(Signal, ListenersMayComeAndGoWhileItRuns)
{
    std::vector<std::string> calls;
    Signal<int> signal;
    auto a = New<Listener>(calls), b = New<Listener>(calls);
    a->signal = &signal;
    signal.Add(a.Get(), &Listener::HearAndLeave);
    signal.Add(b.Get(), &Listener::Hear);
    signal(1);
    // What is added during a round waits for the next one. By then the first listener stands
    // behind the second, and both hear 2.
    EXPECT_EQ(calls, (std::vector<std::string>{"leave", "hear 1"}));
    calls.clear();
    signal(2);
    EXPECT_EQ(calls, (std::vector<std::string>{"hear 2", "hear 2"}));
}

TEST(Signal, RemovesTheLastEqualOneAndSkipsTheDead)
{
    std::vector<std::string> calls;
    Signal<int> signal;
    auto a = New<Listener>(calls);
    {
        auto gone = New<Listener>(calls), destroyed = New<Listener>(calls);
        signal.Add(gone.Get(), &Listener::Hear);
        signal.Add(destroyed.Get(), &Listener::Hear);
        destroyed->Destroy();
        signal(0);
        EXPECT_EQ(calls.size(), 1u);
    }
    EXPECT_EQ(Listener::alive, 1); // a listener is not kept by what it listens to
    signal.Add(a.Get(), &Listener::Hear);
    signal.Add(a.Get(), &Listener::Hear);
    // Takes away one of the two equal entries, so the signal below is heard once.
    signal.Remove(a.Get(), &Listener::Hear);
    calls.clear();
    signal(5);
    EXPECT_EQ(calls, (std::vector<std::string>{"hear 5"}));
}
