#pragma once

#include "TestGame.h"
#include "designer/GameData.h"
#include "designer/HeadlessGame.h"

#include <filesystem>

namespace eng {
class Button;
}

namespace Corvane {

/// Plays the whole game, with its data, as somebody with a phone would: looks, taps and waits. The clock
/// moves only while it waits. What can't be done throws and says what was there instead.
class Player : public HeadlessGame {
public:
    Player(); // up to the first scenery
    explicit Player(const Phone& phone); // starts the game and waits for nothing

    void ComeTo(const std::string& scenery); // until it takes taps

    /// What is named so, or else a text that reads so in English: on the top screen, or else anywhere.
    /// "Wooden Chest > Price" is the price below what is named Wooden Chest.
    bool Sees(std::string_view nameOrText) const { return !Find(nameOrText).empty(); }
    eng::Vec2 PixelOf(std::string_view nameOrText) const; // its middle; of a list, that of the first entry
    void Tap(std::string_view nameOrText);
    void Tap(eng::Vec2 pixel);
    /// All that a finger would press now, each with its middle.
    std::vector<std::pair<const eng::Button*, eng::Vec2>> FreeButtons() const;
    void Drag(eng::Vec2 from, eng::Vec2 to, double seconds = 0.3);
    void Hold(eng::Vec2 pixel); // a finger, until it lets go
    void LetGo();
    void PressBack(); // the device's key
    void TakeRewards(); // what chests have brought, until their screen closes
    void HasWon(int stages, double secondsAtHome = 1.5); // with all stars, and comes back to the hub
    /// Of this moment, in each shape that a window may have: side by side in one file. What can't be read
    /// there is a complaint.
    void TakePicture(const std::filesystem::path& file);

private:
    std::vector<const eng::Object*> Find(std::string_view nameOrText) const;
    const eng::Object& FindOne(std::string_view nameOrText) const;
    void Feed(eng::PointerEvent::Phase phase, eng::Vec2 pixel);
    std::optional<eng::Vec2> m_Held; // where the finger rests
};

} // namespace Corvane
