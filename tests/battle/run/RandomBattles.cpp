/*
 * Drives one game through a row of battles with random input and checks after each that the player
 * is at the hub again, that no errors were reported and that as many objects exist as before.
 * PlayRandomBattles keeps one player for the whole row, so the random sequence and the object
 * count carry over from battle to battle. PlayBattle polls until its run task is over; a poll may
 * first do something random and then answers card and result screens.
 */
#include "battle/run/RandomBattles.h"

#include "battle/agents/units/WeaponUnit.h"
#include "battle/run/GameService.h"
#include "battle/run/StagePlayer.h"
#include "designer/AllRoots.h"
#include "engine/app/App.h"
#include "engine/data/Random.h"
#include "engine/tasks/Time.h"
#include "play/RandomPlayer.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/CommonData.h"

namespace Corvane {

namespace {

class RestlessPlayer : public StagePlayer {
public:
    explicit RestlessPlayer(eng::Generator chance)
        : StagePlayer(Phone{.Frame = AnyFrame(chance)})
        , m_Random(chance)
    {
        Context().UserData().Require<CommonData>()->SetCharSet(); // nobody asks who it is
    }
    void PlayBattle()
    {
        constexpr int Restless = 300, Patience = 900; // seconds: a sound battle ends once he lets it
        const CastleSetting& castle = *SettingsManager::Get<CastleSettingCollection>()->MainCastleId;
        const StageSettingId& stage = castle.Stages[m_Random.range(size_t(0), castle.Stages.size())];
        const eng::Task<MatchStart> run
            = Service<MatchMakingService>().PlayInstant({.Castle = castle, .Stage = stage});
        // Random acts stop after 300 seconds. From then on LookAtBattle only wakes the app and
        // closes pages, which leaves the battle about 600 of the 900 seconds to end.
        const double calm = eng::sinceStart() + Restless;
        WaitUntil(
            [&] {
                // About one poll in fifty acts, so screens have time to open and close between two
                // acts.
                if (run.pending() && m_Random.range(0, 50) == 0)
                    eng::sinceStart() < calm ? DoAnything() : LookAtBattle();
                AnswerScreens();
                return !run.pending();
            },
            "the end of a battle", Patience);
        // The last random act may have left the app paused or without focus, which would disturb
        // the checks below.
        LookUp();
        Wait(0.1);
        EXPECT_EQ(WaitFor(run), MatchStart::Played);
        BackAtTheHub();
        EXPECT_EQ(Errors, "");
        const int objects = CountObjects();
        // The first battle only sets the count. Later ones are compared with the battle just
        // before, as m_Objects is overwritten each time.
        if (m_Objects > 0)
            EXPECT_EQ(objects, m_Objects) << "the battle has left something behind";
        m_Objects = objects;
    }

private:
    static int Count(const eng::Object& object)
    {
        if (object.name() == "Sounds") // grow with the noise of a battle
            return 0;
        int count = 1;
        for (const eng::Object* child : object.children())
            count += Count(*child);
        return count;
    }
    static int CountObjects()
    {
        int count = 0;
        for (const eng::Object* root : AllRoots())
            count += Count(*root);
        return count;
    }

    static void LookUp()
    {
        eng::App::current().setPaused(false);
        eng::App::current().setFocus(true);
    }
    void LookAtBattle() const
    {
        LookUp();
        if (IsPageOpen())
            eng::detach(Service<ISceneryService>().CloseTopScenery());
    }
    bool IsPageOpen() const { return Scenery() == "Options" || Scenery() == "ExitGameplay"; }
    void DoAnything()
    {
        if (Scenery() == "Hub")
            return; // back already
        eng::App& app = eng::App::current();
        GameplayService* run = FindRun();
        // Values 7 and 8, and any act whose condition does not hold, fall through to aiming.
        // Leaving needs a 6 and then one chance in twenty, so about one act in 180 ends the battle
        // early.
        const int action = m_Random.range(0, 9);
        if (action == 0) {
            Service<GameService>().FastForward();
        } else if (action == 1) {
            PressBack();
        } else if (action == 2) {
            app.setPaused(!app.isPaused());
        } else if (action == 3) {
            app.setFocus(!app.hasFocus());
        } else if (action == 4 && run) {
            run->OpenSceneryInGameplay(Named<ScenerySettingId>("Sceneries/Options"));
        } else if (action == 5 && IsPageOpen()) {
            eng::detach(Service<ISceneryService>().CloseTopScenery());
        } else if (action == 6 && run && m_Random.range(0, 20) == 0) {
            run->LeaveGameplay();
        } else if (Weapon()) {
            Weapon()->AimManually(m_Random.range(-90.f, 90.f));
        }
    }

    eng::Generator m_Random;
    int m_Objects = 0; // at the hub, after the last battle
};

} // namespace

void PlayRandomBattles(int battles, uint32_t seed)
{
    RestlessPlayer player{eng::Generator(seed)};
    // Stops at the first failed battle, EXPECT failures included, because the next one would start
    // from a game that is already wrong.
    for (int i = 0; i < battles && !testing::Test::HasFailure(); ++i) {
        SCOPED_TRACE("battle " + std::to_string(i));
        player.PlayBattle();
    }
}

} // namespace Corvane
