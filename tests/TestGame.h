#pragma once

#include "designer/TemporaryFolder.h"
#include "engine/app/Engine.h"
#include "engine/data/DateTime.h"
#include "framework/Context.h"
#include "framework/GameDependencyManager.h"
#include "settings/SettingsManager.h"

#include <gtest/gtest.h>

namespace Corvane {

/// The game without its scenes: all its services on an empty save, with settings as their classes make them,
/// under a clock that stands until the test moves it. Only the world outside is a stand-in.
///
///     TestGame game;
///     game.Settings<MasonSetting>().MinimumPrice = 8;
///     game.UserData<WallData>().Stone = 9;
///     game.Service<MasonService>().MendWall();
class TestGame {
public:
    explicit TestGame(std::string assets = "data");
    ~TestGame();

    /// A saved module of the new player.
    template <class T> T& UserData() { return *Context.UserData().Require<T>(); }
    /// Settings that services look for; change them before the first service is asked for.
    template <class T> T& Settings() { return const_cast<T&>(*Context.Settings().Require<T>()); }
    /// One more settings object, for all that is found by its id.
    template <class T> T& Add(std::string_view name) { return SettingsManager::Add<T>(name); }
    template <class T> T& Add(std::string_view name, BaseSettingsCollection& parent)
    {
        return SettingsManager::Add<T>(name, parent);
    }
    /// All services start when the first one is asked for.
    template <class T> T& Service()
    {
        Start();
        return Context.Service<T>();
    }

    void Start();
    void Advance(double seconds); // in frames of 20 ms
    /// Frame by frame until it ends; fails the test after a minute of the game's time.
    template <class T> T Run(eng::Task<T> task)
    {
        for (int frame = 0; frame < 3000 && task.pending(); ++frame)
            Advance(0.02);
        if (task.pending())
            throw eng::Error(eng::ErrorKind::TimeOut, "the task doesn't end");
        return task.operator co_await().await_resume();
    }

    const TemporaryFolder Folder;
    eng::Engine Engine;
    Corvane::Context Context;

private:
    GameDependencyManager m_Services{Context};
};

} // namespace Corvane
