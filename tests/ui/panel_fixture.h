/*
 * Starts a panel service with a few simple panels and without the rest of the game. The
 * constructor fills the shared panel settings, a test may add or replace panels, and Start then
 * builds a service object around the wanted class, lets a ServiceProvider start it and returns it.
 * Panels have to be added before Start.
 */
#pragma once

#include "engine/core/log.h"
#include "engine/core/value_types.h"
#include "engine/loop/frame_loop.h"
#include "engine/scene/settings_assets.h"
#include "engine/scene/templates.h"
#include "engine/scene/world.h"
#include "game/framework/events/event_manager.h"
#include "game/framework/services/service.h"
#include "game/ui/panels/dunmarrow_ui_panel_service.h"
#include "game/ui/panels/ui_canvas_settings.h"
#include "game/ui/panels/ui_panel_settings.h"

#include <gtest/gtest.h>

// The panel service alone, with the panels that a test adds before it starts.
class PanelTest : public testing::Test
{
protected:
    PanelTest()
    {
        EventManager::Init(); // a whole game may have run before
        settings->StartupPanel = {};
        Add("HUD", R"({ "PNL_HUD": { "currency": "." }, "HUD_Currency": {} })");
        for (const char* id : {"Loading", "Splash", "Darkenator", "Narrative"})
            Add(id);
    }
    ~PanelTest() override
    {
        // The settings come from a cache that other tests use as well; without this they would
        // find the panels added here.
        SettingsAssets::ClearCache();
        for (const Ref<SceneObject>& made : templates)
            made->DestroyNow(); // what refers to itself goes too
    }

    void Add(const std::string& id, const char* json = R"({ "UIPanel": {} })")
    {
        templates.push_back(Templates::Build(Json::Parse(json, "panel.json", JsonStyle::Content), id));
        // The same id again replaces the earlier panel, so a test can put its own in place of one
        // from the constructor.
        settings->Panels[id] = templates.back();
    }
    void AddFromGame(const std::string& id) { settings->Panels[id] = Templates::Get("panels/" + id); }

    // With other services beside it, if they are wanted.
    template <class S = DunmarrowUIPanelService>
    S& Start(std::vector<const ClassInfo*> others = {})
    {
        Task<> start = BeginStart<S>(std::move(others));
        // Starting is asynchronous and goes on only while frames run, so the loop gets some time
        // before the result is asked for.
        loop.Run(0.1);
        start.Result();
        return Service::Get<S>();
    }
    template <class S = DunmarrowUIPanelService>
    Task<> BeginStart(std::vector<const ClassInfo*> others)
    {
        Json members = Json::Parse(
            R"({ "settings": "settings:UIPanelSettings", "panelContainer": ".", "safeArea": "." })", "service");
        // The component is named after S, so a test can start the base service or a derived one
        // with the same members.
        templates.push_back(Templates::Build(
            Json(Json::Members{{"SafeRegionFitter", Json::NewObject()}, {TypeName<S>(), members}}), "SVC_Panels"));
        gameSettings->ServiceTemplates.push_back(templates.back());
        provider = std::make_unique<ServiceProvider>(gameSettings, false);
        others.push_back(&ClassOf<S>());
        provider->SetServiceTypes(std::move(others));
        return provider->InitServicesAsync();
    }

    // Members are destroyed in reverse order: the provider goes first, while templates, settings,
    // world and loop still exist. Keep it last.
    FrameLoop loop;
    World world;
    Log::Capture log;
    Ref<UIPanelSettings> settings = SettingsAssets::Get<UIPanelSettings>();
    Ref<GameSettings> gameSettings = New<GameSettings>();
    std::vector<Ref<SceneObject>> templates;
    std::unique_ptr<ServiceProvider> provider;
};
