/*
 * Base for tests that need the game's time service but no real server or city. The constructor
 * clears the shared state, sets the device clock and puts a local answer in the place of the time
 * server; a derived fixture then sets the answer with Say, adds its own services and calls Start.
 * Anything it wants started must be in both settings and services by then.
 */
#pragma once

#include "engine/core/log.h"
#include "engine/device/http.h"
#include "engine/loop/frame_loop.h"
#include "engine/loop/time.h"
#include "engine/scene/world.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/quillton_behaviour_service.h"
#include "game/framework/services/service.h"
#include "game/records/play_session.h"
#include "game/server/web_servers.h"
#include "game/state/save_game_service.h"
#include "game/state/time_service.h"

#include <gtest/gtest.h>

// A game that has nothing but its clock, and a time server that says what the test wants.
class ClockTest : public testing::Test
{
protected:
    ClockTest()
    {
        EventManager::Init();
        SaveGameService::ReplaceSaveData({});
        settings->ServiceTemplates = {Template<QuilltonBehaviourService>(), Template<TimeService>()};
        Time::SetDeviceUtc(deviceStart.ticks);
        ownServer = Http::AnswerHere(TimeServer::address, [this](Http::Message) { return Answer(); });
    }
    ~ClockTest() override
    {
        // The local answer holds a pointer to this fixture, so the former one has to be back
        // before the fixture is gone.
        Http::AnswerHere(TimeServer::address, ownServer);
        Http::SetNetworkReachable(true);
        EventManager::Init();
        PlaySession::End();
    }

    TimeService& Start()
    {
        // The lists are handed over here; what is added to them later has missed the start.
        provider = std::make_unique<ServiceProvider>(settings, true);
        provider->SetServiceTypes(services);
        Task<> start = provider->InitServicesAsync();
        PlaySession::Begin(); // there is no city to wait for
        loop.Run(0.2);
        start.Result();
        return Service::Get<TimeService>();
    }

    // What the server says from now on: the text, or why there is none.
    void Say(const std::string& text, const std::string& error = "")
    {
        response.text = text;
        response.error = error;
    }

    // Counts the events of a kind, and keeps the last one.
    template <class T>
    struct Heard
    {
        // The listener keeps the address of this object, so a Heard must neither move nor go away
        // while events of its kind can still be fired.
        Heard()
        {
            EventManager::Listen<T>(
                [this](const T& event)
                {
                    ++count;
                    last = event;
                });
        }
        int count = 0;
        T last;
    };

    // More than a year from the server's time, so a test can tell which of the two clocks was
    // used.
    const DateTime deviceStart = DateTime::From(2031, 5, 6, 7, 8, 9);
    const DateTime serverTime = DateTime::From(2030, 2, 28, 12);
    int polls = 0;
    FrameLoop loop;
    World world;
    Log::Capture log;

    template <class T>
    static Ref<SceneObject> Template()
    {
        Ref<SceneObject> object = New<SceneObject>(TypeName<T>());
        object->Add<T>();
        return object;
    }
    Ref<GameSettings> settings = New<GameSettings>();
    std::vector<const ClassInfo*> services{&ClassOf<QuilltonBehaviourService>(), &ClassOf<TimeService>()};

private:
    Task<HttpResponse> Answer()
    {
        ++polls;
        co_return response;
    }

    HttpResponse response;
    Http::LocalAnswer ownServer;
    // Declared last and so destroyed first, while the settings, the world and the loop still
    // exist.
    std::unique_ptr<ServiceProvider> provider;
};
