#pragma once

#include "TestGame.h"
#include "designer/NoTutorials.h"
#include "game/Game.h"
#include "play/GameData.h"

#include <filesystem>
#include <functional>
#include <optional>

namespace Corvane {

/// Plays the whole game, with its data, as somebody with a phone would: looks, taps and waits. The clock
/// moves only while it waits. What can't be done throws and says what was there instead.
class Player {
public:
    struct Phone {
        eng::Int2 Size{1080, 1920};
        std::string Assets = "data";
        bool NeedsTutorials = false; // most know the game
    };
    Player(); // up to the first scenery
    explicit Player(const Phone& phone); // starts the game and waits for nothing
    ~Player();

    void Wait(double seconds);
    void WaitUntil(
        const std::function<bool()>& condition, const std::string& what, int atMost = 60); // seconds
    void ComeTo(const std::string& scenery); // until it takes taps
    template <class T> T WaitFor(const eng::Task<T>& task)
    {
        WaitUntil([&] { return !task.pending(); }, "the end of a task");
        return task.operator co_await().await_resume();
    }

    /// What is named so, or a text that reads so.
    bool Sees(std::string_view nameOrText) const { return Find(nameOrText) != nullptr; }
    eng::Vec2 PixelOf(std::string_view nameOrText) const; // its middle
    void Tap(std::string_view nameOrText);
    void Tap(eng::Vec2 pixel);
    void Drag(eng::Vec2 from, eng::Vec2 to, double seconds = 0.3);
    void Hold(eng::Vec2 pixel); // a finger, until it lets go
    void LetGo();
    std::string Scenery() const; // the top one
    void TakePicture(const std::filesystem::path& file);

    template <class T> T& Service() const { return *Root->GetContext().Services().Require<T>(); }
    void CloseGame();
    void OpenGame(); // again, with what was saved

    std::string Errors; // all that was logged as one
    const TestFolder Folder;
    std::unique_ptr<eng::Engine> Engine;
    eng::Handle<Game> Root;

private:
    const Phone m_Phone;
    std::optional<NoTutorials> m_NoTutorials;

    eng::Object* Find(std::string_view nameOrText) const;
    void Feed(eng::PointerEvent::Phase phase, eng::Vec2 pixel);
    std::optional<eng::Vec2> m_Held; // where the finger rests
};

} // namespace Corvane
