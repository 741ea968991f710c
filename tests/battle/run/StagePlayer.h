#pragma once

#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "play/Player.h"

namespace Corvane {

class WeaponUnit;

/// Somebody who plays a stage of the real game: its data, scenes and screens.
class StagePlayer : public Player {
public:
    StagePlayer();
    void PlayWithoutCards();
    void Begin(); // up to the first frame of the battle
    /// Frame by frame until the player is back; `act` is called before each one. Of cards that are offered he
    /// takes the first.
    void PlayToTheEnd(const std::function<void()>& act = {});
    void ChooseCard();
    void BackAtTheHub(); // fails the test unless the player is there with free hands

    GameplayService& Run() const { return *FindRun(); } // while the field is shown
    GameplayService* FindRun() const; // none elsewhere
    WeaponUnit* Weapon() const; // none before it stands on the wall
    int Energy() const;

    StageSettingId Stage;
    eng::Task<MatchStart> Match;

private:
    template <class T> T* FindInScene() const;
};

} // namespace Corvane
