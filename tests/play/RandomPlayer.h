#pragma once

#include "engine/data/Random.h"
#include "play/Ledger.h"
#include "play/Player.h"
#include "web/TestServer.h"

#include <deque>
#include <optional>

namespace Corvane {

/// Seconds between two frames of one device or another: random players use them all.
double AnyFrame(eng::Generator& chance);

/// Somebody who knows no game, and taps on whatever can be tapped. The seed tells how far he has come, and
/// when he plays. Neither his store nor his clock can be relied on, nor the cloud, if he has one.
class RandomPlayer {
public:
    enum class Who { Anybody, Beginner }; // whom the game teaches
    /// Goes on with what is saved in the folder.
    RandomPlayer(const std::string& folder, uint32_t seed, TestServer* cloud, Who who = Who::Anybody);
    void DoSomething();
    /// All that went wrong since the last call, with the way there.
    std::string TakeFaults() { return std::exchange(m_Faults, ""); }
    /// What he has paid in the store and never got.
    void GetAllOrders();

private:
    void OpenGame();
    void CloseGame();
    void LoseGame(); // as if its process was killed
    void TapSomething();
    void ChangeWorld();
    void GrowRich();
    void LookForAWayOn();

    void Note(const std::string& what);
    void Complain(const std::string& fault);
    int Chance(int from, int to) { return m_Chance.range(from, to + 1); } // both may come

    eng::Generator m_Chance;
    const std::string m_Folder;
    const int m_StagesWon;
    const bool m_NeedsTutorials;
    const double m_Frame; // seconds, of his device
    TestServer* const m_Cloud; // none: he plays without
    eng::DateTime m_Date; // by the device's clock, at the next start
    std::optional<Player> m_Player;
    Ledger m_Ledger;
    std::string m_Faults;
    std::deque<std::string> m_Steps; // the last ones
    std::string m_Place; // the scenery
    int m_StepsHere = 0;
};

/// Nothing may be reported meanwhile, and each screen has a way on.
void TapAtRandom(int taps, uint32_t seed);
/// The game is killed so many times while he taps.
void KillRandomPlayer(int kills, uint32_t seed);

} // namespace Corvane
