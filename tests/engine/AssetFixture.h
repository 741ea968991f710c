/*
 * Gives tests an engine that reads its assets from a temporary folder. A test writes files, then
 * loads them with get or finishes a task with run; both advance the engine themselves, so no other
 * loop is needed.
 */
#pragma once

#include "Reports.h"
#include "designer/TemporaryFolder.h"
#include "engine/app/Engine.h"

#include <gtest/gtest.h>

#include <fstream>

namespace eng {

/// An engine on an asset folder that the test fills.
struct AssetFixture : testing::Test {
    const TemporaryFolder home;
    const std::filesystem::path folder = home.Path();
    std::optional<Engine> engine;
    std::optional<Reports> log;

    void SetUp() override
    {
        // The log is there before the engine starts and, in TearDown, until the engine is gone, so
        // it outlasts whatever the engine reports.
        log.emplace();
        engine.emplace(EngineOptions{.files = {.assetFolder = folder}});
    }
    void TearDown() override
    {
        engine.reset();
        log.reset();
    }
    void write(const std::string& path, const std::string& text) const
    {
        std::filesystem::create_directories((folder / path).parent_path());
        // The temporary stream closes at the end of the statement, so the text is in the file when
        // write returns.
        std::ofstream(folder / path) << text;
    }
    // Gives loading a single frame, so the asset may be looked at right away.
    template <class T> Asset<T> get(std::string_view address)
    {
        const Asset<T> asset = load<T>(address);
        engine->advance(0.02);
        return asset;
    }
    template <class T> T run(const Task<T>& task)
    {
        // Waits at most 100 frames of 0.02 s, 2 s of engine time, so a task that hangs fails the
        // test instead of blocking it.
        for (int frame = 0; frame < 100 && task.pending(); ++frame)
            engine->advance(0.02);
        if (task.pending())
            throw Error(ErrorKind::TimeOut, "the task doesn't end");
        // The task has ended, so its result can be taken without suspending; a failure is thrown
        // on to the caller.
        return task.operator co_await().await_resume();
    }
};

} // namespace eng
