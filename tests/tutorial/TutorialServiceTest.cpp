/*
 * Plays a tutorial of made-up steps and reads from one string which of them ran, in which order
 * and which were known already. A command event starts the tutorial, a few frames carry it
 * through, and steps can be told to fail in order to break it off. The tests then compare that
 * string, the saved progress and the reports.
 */
#include "tutorial/TutorialService.h"

#include "Reports.h"
#include "TestGame.h"
#include "engine/data/DescribedJson.h"
#include "engine/tasks/Wait.h"
#include "framework/commands/ICommandService.h"
#include "inventory/ItemSettingsCollection.h"
#include "inventory/items/CurrencySettings.h"
#include "offers/special/SpecialOfferService.h"
#include "tutorial/TutorialSetting.h"
#include "ui/sceneries/IInputBlockingService.h"

namespace Corvane {

/// Tells `Seen` its name, in brackets when the player knows it already.
class ToldStep final : public TutorialStepSetting {
    DESCRIBED(ToldStep, TutorialStepSetting)
public:
    ToldStep() { m_UseOverlay = false; }
    static std::string Seen;
    bool Fails = false;
    std::unique_ptr<TutorialStepSetting> Real; // what it does, too

private:
    eng::Task<> ProcessStep(const IContextProvider& scenes, StepIs is) const override
    {
        // Checked from within the step, as the blocks hold only while it runs: the scenery is
        // blocked if the step says so, the way back in any case.
        EXPECT_EQ(InScene<IInputBlockingService>(scenes).IsInputBlocked(), BlockInputToScenery);
        EXPECT_TRUE(InScene<IInputBlockingService>(scenes).IsBackBlocked());
        // Written before anything can fail, so a step that breaks off is seen, too.
        Seen += is == StepIs::Known ? "(" + GetName() + ")" : GetName();
        co_await eng::nextFrame();
        if (Real)
            co_await Real->Process(scenes, is);
        // Thrown last, so the real step has done its work by then.
        if (Fails)
            throw eng::Error(eng::ErrorKind::InvalidState, "no such button");
    }
};
std::string ToldStep::Seen;

namespace {

/// A new player, and one tutorial for him.
struct TutorialGame : TestGame {
    TutorialSetting& Tutorial = Add<TutorialSetting>("Aiming", Settings<TutorialCmdSettingCollection>());
    std::vector<ToldStep*> Steps;
    const CommandEventId Event{eng::Guid::random()};
    Reports Told;

    /// "Ab": a step for each letter; small ones aren't important.
    explicit TutorialGame(const std::string& steps)
    {
        Settings<TutorialCommonSetting>().OverlayManager = eng::AssetAddress("templates/tutorial/Overlays");
        Settings<ItemSettingsCollection>().m_TrackedBalancesItems = {Add<CurrencySettings>("coins")};
        Tutorial.m_StartUpCmdSetup.Events = {Event};
        Tutorial.m_StartUpCmdSetup.Repeatable = true;
        // "AbC" makes three steps, of which A and C are important and b isn't.
        for (const char name : steps) {
            Steps.push_back(&Add<ToldStep>(std::string(1, name), Tutorial));
            Steps.back()->ImportantStep = std::isupper(name);
        }
        // The string is static and would otherwise still hold what an earlier game has told.
        ToldStep::Seen.clear();
    }
    std::string Play()
    {
        Service<ICommandService>().ProcessEvent(Event);
        Advance(0.2);
        // The way back must be free again, even if a step has failed.
        EXPECT_FALSE(Service<IInputBlockingService>().IsBackBlocked());
        // Hands the names over and empties the string, so that each play is told on its own.
        return std::exchange(ToldStep::Seen, "");
    }
    bool IsFinished() { return Service<TutorialService>().IsTutorialFinished(Tutorial); }
};

TEST(TutorialService, GoesOnBehindTheLastFinishedStep)
{
    TutorialGame game("ABCD");
    // One step that leaves the scenery free is enough to show that the block follows each step's
    // setting.
    game.Steps[1]->BlockInputToScenery = false;
    game.Steps[2]->Fails = true;
    EXPECT_EQ(game.Play(), "ABC");
    EXPECT_TRUE(game.Told.tell("no such button"));
    EXPECT_FALSE(game.IsFinished());
    game.Steps[2]->Fails = false;
    // A and B were finished and come as known. C failed, so it isn't known and runs anew, and D
    // follows for the first time.
    EXPECT_EQ(game.Play(), "(A)(B)CD");
    EXPECT_TRUE(game.IsFinished());
    // Once the tutorial is finished, its steps count as new again, hence no brackets.
    EXPECT_EQ(game.Play(), "ABCD") << "a lesson that comes again";
    game.Tutorial.m_StartUpCmdSetup.Repeatable = false;
    EXPECT_EQ(game.Play(), "");
}

TEST(TutorialService, EndsATutorialWhenNothingImportantIsLeft)
{
    struct Case {
        const char* Why;
        const char* Steps; // the second one fails
        bool SavesSteps, IgnoresUnimportant, IsFinished;
    };
    // In each case A succeeds and b fails, so the third step is never reached. With "AbC" an
    // important step is still to come, and the tutorial stays open. With "Abc" only A was
    // important: that is enough if it has been saved by itself or if the others are ignored, but
    // not if the tutorial counts as a whole.
    const Case cases[] = {
        {"the last step is important", "AbC", true, true, false},
        {"none is, and each step is saved", "Abc", true, false, true},
        {"none is, and the tutorial ignores them", "Abc", false, true, true},
        {"none is, but all of them together count", "Abc", false, false, false},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        TutorialGame game(c.Steps);
        game.Steps[1]->Fails = true;
        game.Tutorial.m_SaveStepByStep = c.SavesSteps;
        game.Tutorial.m_IgnoreUnimportant = c.IgnoresUnimportant;
        EXPECT_EQ(game.Play(), "Ab");
        EXPECT_EQ(game.IsFinished(), c.IsFinished);
    }
}

TEST(TutorialService, LeavesExperiencedPlayersAlone)
{
    TutorialGame game("A");
    game.Tutorial.ActivationCondition = std::make_unique<FalseCondition>();
    game.Start();
    // The condition is gone before the event comes. So it is the mark saved at the start that
    // keeps the tutorial away, not the condition.
    game.Tutorial.ActivationCondition.reset();
    EXPECT_EQ(game.Play(), "");
    EXPECT_TRUE(game.UserData<TutorialUserData>().IsTutorialFinished(game.Tutorial)) << "for good";
}

TEST(TutorialService, KeepsWhatAnotherVersionOfTheGameHasTaught)
{
    TutorialGame game("AB");
    auto& saved = game.UserData<TutorialUserData>();
    // No setting in this game has these two ids. They must neither disturb the tutorial nor be
    // lost or reported.
    const TutorialSettingId newer(eng::Guid::random());
    const TutorialStepSettingId newerStep(eng::Guid::random());
    saved.SetTutorialFinished(newer);
    saved.SetStepFinished(game.Tutorial, newerStep);
    saved.SetStepFinished(game.Tutorial, *game.Steps[0]);
    EXPECT_EQ(game.Play(), "(A)B");
    EXPECT_TRUE(saved.IsTutorialFinished(newer));
    EXPECT_EQ(game.Told.text(), "");
}

TEST(TutorialService, LeadsToAnOfferOnceItHasEnded)
{
    TutorialGame game("AB");
    auto& offer = game.Add<SpecialOfferSetting>("offer", game.Settings<SpecialOfferSettingCollection>());
    offer.Type = SpecialOfferType::Session;
    game.Steps[0]->Real = eng::makeFromJson<TutorialStepSetting>(
        eng::Json::parse(R"({"$type": "OpenSpecialOfferStep", "m_UseOverlay": false, "m_SpecialOfferId": ")"
            + offer.GetId() + "\"}"));
    // The report of this failure marks the end of the tutorial, to compare the command's place
    // with.
    game.Steps[1]->Fails = true; // to tell when
    EXPECT_EQ(game.Play(), "AB");
    EXPECT_FALSE(game.Told.tell("SpecialOfferCommand")) << "it doesn't run";
    game.Service<SpecialOfferService>().StartNewOfferNow(offer);
    // A is known by now, yet its real step runs again, and this time the offer is there. The
    // command has to wait until B has ended as well.
    EXPECT_EQ(game.Play(), "(A)B");
    const std::string& told = game.Told.text();
    EXPECT_LT(told.rfind("no such button"), told.find("CommandExecute: SpecialOfferCommand"))
        << "there is no page for it, which is told when it should open";
}

} // namespace
} // namespace Corvane
