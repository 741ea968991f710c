/*
 * Sets up moments of the empire event and takes a picture of each: the map, a place's page, the
 * ladder, battles and what follows them. Each draw function starts with a fresh EmpirePlayer, goes
 * to its scenery and waits for it to settle before the picture; where wins matter, they are
 * written straight into the event's data. The table at the end names the moments and binds the
 * functions to their places and win counts.
 */
#include "Pictures.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "events/IEventeryService.h"
#include "play/EmpirePlayer.h"

namespace Corvane {
namespace {

void DrawMap(const std::filesystem::path& file)
{
    EmpirePlayer player;
    // One place with four wins and one without any set, so the map shows both kinds.
    player.Place("Frostgate").Data().m_Progress = 4;
    player.Place("Dunehold");
    player.Tap("Events");
    player.ComeTo("Events");
    player.Wait(1);
    player.Tap("Empire");
    player.ComeTo("Empire");
    player.Wait(2);
    player.TakePicture(file);
}

void DrawPlace(const std::filesystem::path& file, const char* place, int wins)
{
    EmpirePlayer player;
    // Place starts the event and so comes before Open; the progress is written before the page has
    // to show it.
    player.Place(place).Data().m_Progress = wins;
    player.Open("EmpireEvent", place);
    player.Wait(1);
    player.TakePicture(file);
}

void DrawLadder(const std::filesystem::path& file)
{
    EmpirePlayer player;
    player.Place("Frostgate").Data().m_Progress = 3;
    player.Open("EmpireEvent", "Frostgate");
    player.Tap("All stages");
    player.ComeTo("EmpireLadder");
    player.Wait(1);
    player.TakePicture(file);
}

void DrawBattle(const std::filesystem::path& file, const char* place)
{
    EmpirePlayer player;
    player.Place(place);
    // Goes straight into the battle, past the event's page. The task is detached rather than
    // awaited, since the picture is taken in the midst of the battle.
    eng::detach(player.Service<IEventeryService>().PlayBehaviour(EmpirePlayer::PlaceNamed(place)));
    player.ComeTo("Battle");
    player.Wait(14);
    player.TakePicture(file);
}

enum class After { Fall, Defeat, Victory, LastVictory };
void DrawAfter(const std::filesystem::path& file, After what)
{
    EmpirePlayer player;
    EmpireEventBehaviour& place = player.Place("Frostgate");
    // Frostgate has nine stages: with eight won, the next victory is the last.
    place.Data().m_Progress = what == After::LastVictory ? 8 : 2;
    player.Open("EmpireEvent", "Frostgate");
    player.Wait(1);
    player.Tap("Play");
    player.ComeTo("Battle");
    player.Wait(8);
    // Both begin with a fallen wall; Fall stops at the offer of a second chance, Defeat goes on to
    // decline it.
    if (what == After::Fall || what == After::Defeat) {
        player.InBattle<WallDefendedBase>().Kill();
        player.ComeTo("EmpireRevive");
        if (what == After::Defeat) {
            player.Wait(1);
            player.Tap("Give up");
            player.ComeTo("Lose");
        }
    } else {
        // Wins without waiting for the fight: spawning ends first, then the agents are reset for
        // the next floor.
        player.InBattle<EnemySpawnService>().GameplayEnd();
        player.InBattle<AgentService>().ResetGameplay(AgentService::NextPhase::Floor);
        player.ComeTo("EmpireWin");
    }
    player.Wait(3);
    player.TakePicture(file);
}

void DrawEvents(const std::filesystem::path& file)
{
    EmpirePlayer player;
    player.Tap("Events");
    player.ComeTo("Events");
    player.Wait(1);
    player.TakePicture(file);
}

const pictures::Moments All{
    {"empire-revive", [](auto& file) { DrawAfter(file, After::Fall); }},
    {"empire-lost", [](auto& file) { DrawAfter(file, After::Defeat); }},
    {"empire-won", [](auto& file) { DrawAfter(file, After::Victory); }},
    {"empire-saved", [](auto& file) { DrawAfter(file, After::LastVictory); }},
    {"empire-in-events", [](auto& file) { DrawEvents(file); }},
    {"empire-map", DrawMap},
    {"empire-ladder", DrawLadder},
    {"empire-stage-frostgate", [](auto& file) { DrawPlace(file, "Frostgate", 2); }},
    {"empire-stage-bandits", [](auto& file) { DrawPlace(file, "Bandit Camp", 0); }},
    {"empire-stage-murkfen", [](auto& file) { DrawPlace(file, "Murkfen", 2); }},
    {"empire-stage-dunehold", [](auto& file) { DrawPlace(file, "Dunehold", 4); }},
    {"empire-stage-ember", [](auto& file) { DrawPlace(file, "Ember Peak", 7); }},
    {"empire-battle-frostgate", [](auto& file) { DrawBattle(file, "Frostgate"); }},
    {"empire-battle-bandits", [](auto& file) { DrawBattle(file, "Bandit Camp"); }},
    {"empire-battle-murkfen", [](auto& file) { DrawBattle(file, "Murkfen"); }},
    {"empire-battle-dunehold", [](auto& file) { DrawBattle(file, "Dunehold"); }},
    {"empire-battle-ember", [](auto& file) { DrawBattle(file, "Ember Peak"); }},
};

} // namespace
} // namespace Corvane
