#pragma once

#include "designer/NoTutorials.h"
#include "designer/TemporaryFolder.h"
#include "engine/app/Engine.h"
#include "engine/base/Log.h"
#include "engine/data/DateTime.h"
#include "game/Game.h"

#include <functional>
#include <optional>

namespace Corvane {

/// The whole game without a window, started as players start it: for tests, tools and measurements. The clock
/// moves only while somebody waits, and whoever waits too long gets an error that names what didn't come.
class HeadlessGame {
public:
    struct Phone {
        eng::Int2 Size{1080, 1920}; // pixels
        std::string Language{}; // its code; none: the one that the game chooses
        std::string Assets = "data";
        bool NeedsTutorials = false; // most know the game
        std::string SaveFolder{}; // none: a new player, whose files go with the game
        double Frame = 0.02; // seconds
        bool IsExact = true; // two runs agree frame by frame; else files are used on threads, as by players
        eng::Reach Reach = eng::Reach::Nowhere;
        std::function<void()> BeforeFrame{}; // lets somebody else get on
        eng::DateTime Date{2024, 5, 1, 12}; // UTC, when it starts
    };
    explicit HeadlessGame(const Phone& phone); // starts and waits for nothing
    HeadlessGame(const HeadlessGame&) = delete;
    ~HeadlessGame();

    void CloseGame(); // saves, as for players
    void OpenGame(); // again, with what was saved

    void Advance()
    {
        if (m_Phone.BeforeFrame)
            m_Phone.BeforeFrame();
        Engine->advance(m_Phone.Frame);
    }
    void Wait(double seconds);
    void WaitUntil(
        const std::function<bool()>& condition, const std::string& what, int atMost = 60); // seconds
    void WaitForFirstScenery();
    template <class T> T WaitFor(const eng::Task<T>& task)
    {
        WaitUntil([&] { return !task.pending(); }, "the end of a task");
        return task.operator co_await().await_resume();
    }

    std::string Scenery() const; // the top one
    IContext& Context() const { return Root->GetContext(); }
    template <class T> T& Service() const { return Context().Service<T>(); }

    const TemporaryFolder Folder; // of the new player's files
    std::string Errors; // all that was logged as one
    std::unique_ptr<eng::Engine> Engine;
    eng::Handle<Game> Root;

private:
    const Phone m_Phone;
    std::optional<NoTutorials> m_NoTutorials;
    eng::LogListener m_ListenerBefore;
};

} // namespace Corvane
