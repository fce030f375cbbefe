/*
 * Measures what a hundred listeners cost when a Signal or EventListeners calls them, and what
 * subscribing and leaving costs. The fixture makes the clerks once and holds them by Ref, while
 * the subscriptions get bare pointers from Get(). The Signal belongs to the fixture and outlasts a
 * run, so whoever fills it empties it before the end.
 */
#include "engine/core/signal.h"
#include "game/framework/events/event_listeners.h"

#include <benchmark/benchmark.h>

struct Sale
{
    int price = 0;
};

class Clerk : public Object
{
public:
    void OnSale(int price) { total += price; }
    void OnSaleEvent(const Sale& sale) { total += sale.price; }
    int total = 0;
};

class Listeners : public benchmark::Fixture
{
public:
    Listeners()
    {
        for (int i = 0; i < 100; ++i)
            clerks.push_back(New<Clerk>());
    }
    void SubscribeAll()
    {
        for (const Ref<Clerk>& clerk : clerks)
            sold.Add(clerk.Get(), &Clerk::OnSale);
    }
    std::vector<Ref<Clerk>> clerks;
    Signal<int> sold;
};

BENCHMARK_F(Listeners, HearASignal)(benchmark::State& state)
{
    SubscribeAll();
    for (auto _ : state)
        sold(3);
    // The library may run this body several times on one fixture; listeners left over would be
    // called twice in the next run.
    sold.Clear();
}

BENCHMARK_F(Listeners, HearAnEvent)(benchmark::State& state)
{
    EventListeners<Sale> listeners;
    for (const Ref<Clerk>& clerk : clerks)
        listeners.Add({.withEvent = {clerk.Get(), &Clerk::OnSaleEvent}});
    // Made once, outside the loop, so its cost isn't measured.
    const AnyValue sender(clerks[0].Get());
    for (auto _ : state)
        listeners.Call(sender, Sale{3});
}

BENCHMARK_F(Listeners, SubscribeAndLeave)(benchmark::State& state)
{
    for (auto _ : state)
    {
        SubscribeAll();
        for (const Ref<Clerk>& clerk : clerks)
            sold.Remove(clerk.Get(), &Clerk::OnSale);
    }
}

// One that comes and goes while a hundred others stay.
BENCHMARK_F(Listeners, OneMoreComesAndGoes)(benchmark::State& state)
{
    SubscribeAll();
    Ref<Clerk> guest = New<Clerk>();
    for (auto _ : state)
    {
        sold.Add(guest.Get(), &Clerk::OnSale);
        sold.Remove(guest.Get(), &Clerk::OnSale);
    }
    sold.Clear();
}
