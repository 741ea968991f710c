#pragma once

#include "battle/run/GameplayService.h"
#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "designer/Aimer.h"
#include "framework/IContext.h"
#include "play/Player.h"

namespace Corvane {

class WeaponUnit;

inline StageSettingId StageNamed(const std::string& name)
{
    return Named<StageSettingId>("Gameplay/Castles/Stages/" + name);
}

/// Somebody who plays a stage of the real game: its data, scenes and screens.
class StagePlayer : public Player {
public:
    StagePlayer()
        : StagePlayer(Phone())
    {
    }
    explicit StagePlayer(const Phone& phone); // up to the first scenery
    void PlayWithoutCards();
    void OfferFirst(const std::vector<const char*>& cards); // the choices of the stage begin with these
    void SetStrength(double health, double attack); // of its enemies, whatever the campaign makes of them
    void Begin(); // up to the first frame of the battle
    /// Frame by frame until the player is back; `act` is called before each one.
    void PlayToTheEnd(const std::function<void()>& act = {});
    void FightOn(); // however it began, until he is at the hub again
    void AnswerScreens(); // takes the first of the offered cards, and leaves the result
    void Aim(); // well; in each frame of the battle
    void ChooseCard(); // with a free finger, until the battle goes on
    void TakeCard(); // another choice may follow at once
    void LeaveResult();
    bool IsChoosing() const; // cards lie before him
    void BackAtTheHub(); // fails the test unless the player is there with free hands

    /// A service of the battle, while the field is shown.
    template <class T> T& InBattle() const { return *Scene()->Services().template Require<T>(); }
    GameplayService& Run() const { return *FindRun(); } // while the field is shown
    GameplayService* FindRun() const; // none elsewhere
    WeaponUnit* Weapon() const; // none before it stands on the wall
    float WallHealth() const; // 0 to 1
    void HurtWall(double share); // of its whole health
    int Energy() const;
    IContext* Scene() const; // the game's own while one loads

    StageSettingId Stage = StageNamed("01 Wheat Fields");
    eng::Task<MatchStart> Match;

private:
    std::unique_ptr<Aimer> m_Aimer;
    void WaitForHands(); // until the top screen takes taps
    template <class T> T* FindInScene() const;
};

} // namespace Corvane
