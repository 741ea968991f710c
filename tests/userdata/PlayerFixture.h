/*
 * Starts as much of the game as a saved player needs, on a folder that the test chooses, with a
 * cloud that is a plain string. The constructor loads settings and registers services, Load then
 * goes through the start flow, and the test moves time on with the engine. Since the settings are
 * shared by the process, one Session must end before the next begins.
 */
#pragma once

#include "Reports.h"
#include "TestGame.h"

#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "game/GameUser.h"
#include "inventory/InventoryController.h"
#include "userdata/ICloud.h"
#include "userdata/time/TimeService.h"

namespace Corvane {

/// Holds what the test puts there, as the cloud would.
class TestCloud final : public IUserDatabaseProvider {
public:
    std::string Copy, UserId = "me";
    bool IsOnline = false;
    int Uploads = 0;

    eng::Task<CloudSave> SaveUserData(std::string json) override
    {
        Copy = std::move(json);
        ++Uploads;
        co_return CloudSave::Done;
    }
    eng::Task<std::string> LoadUserData() override { co_return Copy; }
    std::string GetUserId() const override { return UserId; }
    // One switch stands for both being signed in and being able to upload.
    bool IsSigned() const override { return IsOnline; }
    std::string GetAddress() const override { return ""; }
    bool CanUpload() const override { return IsOnline; }
    void SetupUser(bool, bool) override { }
    bool CanSave() const override { return true; }
};

// Each session begins at this same moment, so names and times taken from the clock are known
// beforehand.
inline const eng::DateTime Start(2024, 5, 6, 12);

/// One start of the game, as far as the saved player needs it. Another one on the same folder is the next
/// start.
struct Session {
    explicit Session(const std::string& folder, TestCloud* cloud = nullptr,
        SettingsManager::Source source = SettingsManager::Source::Defaults)
        : engine({.utcTicks = Start.ticks(), .files = {.dataFolder = folder, .exactWrites = true}})
    {
        SettingsManager::LoadSetting(0, source);
        context.SetServices(&services);
        context.SetSettings(&SettingsManager::Locator());
        if (cloud)
            services.Register(*cloud); // before the stand-in
        for (const char* row : {"CrashReports", "DialogService", "FirebaseService", "CloudCopy",
                 "PlatformGameServices", "AuthenticateService", "BootstrapService"}) {
            Locatable& service = *outside.emplace_back(AllServiceMakers().at(row)());
            if (auto* asking = dynamic_cast<UsesContext*>(&service))
                asking->SetContext(context);
            services.Register(service);
        }
        for (Locatable* service : std::initializer_list<Locatable*>{&time, &inventory, &user})
            services.Register(*service);
        time.Initialize(context);
        user.SetContext(context);
        user.Initialize(context);
        inventory.SetContext(context);
    }
    ~Session() { SettingsManager::Unload(); }

    /// What the start flow does with the player.
    void Load()
    {
        // Nothing waits for this task, yet the next lines use the data it has read, so the order
        // matters.
        eng::detach(user.Load(true));
        context.SetUserData(&user.GetDataLocator());
        user.Migrate(context);
        eng::detach(time.OnBeforeStart(context));
        inventory.OnStart(context);
        user.GameStarted();
    }
    template <class T> T& Data() { return *user.GetDataLocator().Require<T>(); }

    // First, so that it is there before the other members and is destroyed after them.
    eng::Engine engine;
    DependencyLocator services;
    Context context;
    std::vector<std::unique_ptr<Locatable>> outside; // stand-ins for the world
    TimeService time;
    InventoryController inventory;
    GameUser user;
};

} // namespace Corvane
