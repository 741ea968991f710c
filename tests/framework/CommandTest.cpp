/*
 * Checks the order, conditions and blocking of commands that wait for their turn after an event.
 * The fixture is also the crash service, so failures land in the same Log as the commands that
 * run, and one string tells the whole course. A Named command writes its letter and, if that is a
 * capital, goes on until Finish, which lets a test change things while others wait. The scenery
 * test sets up a CommandService and calls the listener it has registered; the others use the bare
 * CommandProcessor.
 */
#include "framework/commands/CommandService.h"

#include "core/ICrashService.h"
#include "engine/app/Engine.h"
#include "engine/tasks/Promise.h"
#include "framework/Context.h"
#include "framework/commands/CommandSetting.h"
#include "framework/commands/GeneralCommandSetting.h"

#include <gtest/gtest.h>

using namespace Corvane;

namespace {

// A condition that a test can turn over while a command is waiting.
class Switch final : public Condition {
public:
    bool IsOn = true;

private:
    bool Holds(const IContext&) const override { return IsOn; }
};

struct CommandTest : testing::Test, ICrashService {
    eng::Engine Engine{{}};
    DependencyLocator Services;
    Context GameContext;
    // Held by pointer, so that it can be made after the context has its services, and so that a
    // test can destroy it early.
    std::unique_ptr<CommandProcessor> Processor;
    CommandEventId Event{eng::Guid::random()};
    std::string Log; // what commands and reports did

    CommandTest()
    {
        Services.Register(*this);
        GameContext.SetServices(&Services);
        Processor = std::make_unique<CommandProcessor>(GameContext);
    }
    void LogService(const ServiceDiagnosticsSnapshot&) override { }
    void LogException(
        const std::exception_ptr&, std::string_view message, const eng::Thing*, ExceptionBehaviour) override
    {
        // The brackets set a report apart from the single letters of the commands.
        Log += "[" + std::string(message) + "]";
    }

    /// Writes its name when it runs. One in capitals goes on until `Finish`.
    class Named final : public Command {
    public:
        Named(CommandTest& test, char name)
            : m_Test(test)
            , m_Name(name)
        {
            // Lets a command run again at each event; tests of single runs turn it off.
            Repeatable = true;
            Events = {test.Event};
        }
        void Finish() const { m_End.succeed(); }

    private:
        eng::Task<> OnExecuteAsync() override
        {
            m_Test.Log += m_Name;
            if (m_Name == '!')
                throw std::runtime_error("broken");
            if (std::isupper(m_Name))
                co_await m_End.task();
        }
        CommandTest& m_Test;
        char m_Name;
        // Once it has succeeded it stays so: a capital that runs a second time goes straight
        // through, as the second "Ac" in a log of "AcAc" shows.
        eng::Promise<> m_End;
    };

    std::shared_ptr<Named> Add(char name, int priority)
    {
        auto command = std::make_shared<Named>(*this, name);
        command->Priority = priority;
        Processor->Register(command);
        return command;
    }
};

} // namespace

TEST_F(CommandTest, RunOneByOneByPriority)
{
    // Added out of order on purpose: A has the highest priority and goes first, '!' follows, and c
    // and d with equal priority keep the order in which they were added.
    Add('c', 5);
    Add('d', 5);
    const auto first = Add('A', 1000);
    Add('!', 999);
    Processor->Process(Event);
    EXPECT_EQ(Log, "A");
    Processor->Process(Event); // all of them wait or run already
    first->Finish();
    EXPECT_EQ(Log, "A![CommandExecute: Named]cd") << "a failure ends only its own command";
}

TEST_F(CommandTest, AskTheirConditionAgainAtTheirTurn)
{
    Switch condition;
    const auto first = Add('A', 2);
    Add('b', 1)->Condition = &condition;
    Add('c', 0);
    Processor->Process(Event);
    // b was due when the event came, but its condition fails at its turn and it is skipped. The
    // second time it is off when the event comes, so b isn't queued, and turning it on afterwards
    // brings nothing.
    condition.IsOn = false;
    first->Finish();
    EXPECT_EQ(Log, "Ac");
    Processor->Process(Event);
    condition.IsOn = true;
    EXPECT_EQ(Log, "AcAc") << "b wasn't due when the event came";
}

TEST_F(CommandTest, OnceMeansOnceAndBlockingEmptiesTheQueue)
{
    const auto once = Add('A', 2);
    once->Repeatable = false;
    Add('b', 1);
    Processor->Process(Event);
    once->Blocking = true; // asked at the end
    once->Finish();
    // A was made blocking while it ran, so its end throws away b, which was still waiting. At the
    // next event A has had its one run and b is alone.
    EXPECT_EQ(Log, "A");
    Processor->Process(Event);
    EXPECT_EQ(Log, "Ab");
}

TEST_F(CommandTest, TellOnePieceOfNewsBetweenBattles)
{
    Add('a', 3)->IsNews = true;
    Add('b', 2);
    Add('c', 1)->IsNews = true;
    Processor->Process(Event);
    Processor->Process(Event);
    // The first event tells a and leaves out c, as one piece of news is all that is allowed; b
    // isn't news and runs both times. AllowNews then makes room for one more, and a comes before c
    // again.
    EXPECT_EQ(Log, "abb");
    Processor->AllowNews();
    Processor->Process(Event);
    EXPECT_EQ(Log, "abbab");
}

TEST_F(CommandTest, TellNoNewsOnceThePlayerHasGoneOn)
{
    Add('a', 2)->IsNews = true;
    Add('b', 1);
    Processor->SetBlocking(true); // on the way back from a battle
    Processor->Process(Event);
    // While blocked, a and b both wait. This takes out a alone, and doesn't count it as told, so
    // the next event can still bring it.
    Processor->ForgetWaitingNews();
    Processor->SetBlocking(false);
    EXPECT_EQ(Log, "b");
    Processor->Process(Event);
    EXPECT_EQ(Log, "bab") << "back again he hears them";
}

TEST_F(CommandTest, WaitWhileBlockedButForTheDirectOne)
{
    Processor->SetBlocking(true);
    Add('a', 2)->Repeatable = false;
    Add('b', 1);
    Processor->Process(Event);
    EXPECT_EQ(Log, "");
    // Runs the first command at once in spite of the block and leaves the queue as it is. So a,
    // though not repeatable, runs again from the queue when the block ends, followed by b.
    eng::detach(Processor->TryExecuteFirstCommand(Event));
    EXPECT_EQ(Log, "a");
    Processor->SetBlocking(false);
    EXPECT_EQ(Log, "aab") << "running it directly used nothing up";
}

TEST_F(CommandTest, FollowThePlayerThroughSceneries)
{
    // Stands in for the scenery service. The test uses the listener and the top scenery; the rest
    // gives back empty answers.
    struct Sceneries final : ISceneryService {
        ISceneryState* Listener = nullptr;
        ScenerySettingId Top;

        ShowSceneryOperation Show(const ScenerySettingId&, SceneryData) override
        {
            return ShowSceneryOperation({});
        }
        ShowSceneryOperation ShowUnder(const ScenerySettingId&, SceneryData) override
        {
            return ShowSceneryOperation({});
        }
        eng::Task<> Close(const ScenerySettingId&, SceneryData) override { return {}; }
        eng::Task<> CloseTopScenery(SceneryData) override { return {}; }
        eng::Task<> CloseUntil(const ScenerySettingId&, Included, SceneryData) override { return {}; }
        bool TryRequestBack() override { return false; }
        ScenerySettingId GetTopScenery() const override { return Top; }
        ScreenView* GetTopScreen() const override { return nullptr; }
        std::vector<ScenerySettingId> GetSceneryStack() const override { return {}; }
        bool IsTopSceneryReady() const override { return true; }
        bool IsProcessRunning() const override { return false; }
        eng::DateTime GetLastSeenUtc(const ScenerySettingId&) const override { return {}; }
        void RegisterStateListener(ISceneryState& listener) override { Listener = &listener; }
        void UnregisterStateListener(ISceneryState&) override { Listener = nullptr; }
    } sceneries;
    const ScenerySettingId hub(eng::Guid::random()), shop(eng::Guid::random());
    sceneries.Top = hub;
    GeneralCommandSetting general;
    CommandSettingCollection none;
    DependencyLocator settings;
    // The two settings have different types, so the list has to name their common base.
    for (Locatable* setting : std::initializer_list<Locatable*>{&general, &none})
        settings.Register(*setting);
    GameContext.SetSettings(&settings);
    Services.Register(sceneries);

    // Made after the settings and the scenery service are registered, as it looks for them through
    // the context. Being declared after them, it is also destroyed before them.
    CommandService service;
    service.SetContext(GameContext);
    service.Initialize(GameContext);
    service.OnStart(GameContext);
    service.Activate();
    // `event` chooses which of a scenery's events gets the command's own random id. Each call adds
    // a setup entry, so the hub has two, and both must be heard.
    const auto add = [&](char name, const ScenerySettingId& scenery, CommandEventId SceneryEvents::* event) {
        auto command = std::make_shared<Named>(*this, name);
        command->Events = {CommandEventId{eng::Guid::random()}};
        general.m_ScenerySetup.emplace_back().SceneryId = scenery;
        general.m_ScenerySetup.back().*event = command->Events[0];
        service.RegisterCommand(command);
    };
    add('1', hub, &SceneryEvents::FirstShowEvent);
    add('h', hub, &SceneryEvents::ShowEvent);
    add('s', shop, &SceneryEvents::ShowEvent);
    add('x', shop, &SceneryEvents::HideEvent);

    sceneries.Listener->OnFirstScenery(hub);
    sceneries.Listener->OnSceneryChange({}, hub);
    {
        // Two blocks are held at once, and both end with this scope. The change to the shop stays
        // silent until then; the waiting 's' runs when they are gone. Closing the shop adds 'x'
        // for hiding it and 'h' for the hub, which makes "1hsxh".
        const eng::Subscription blocked = service.Block(), again = service.Block();
        sceneries.Listener->OnSceneryChange(hub, shop);
        EXPECT_EQ(Log, "1h");
    }
    sceneries.Listener->OnSceneryClose(shop, hub);
    EXPECT_EQ(Log, "1hsxh");
    // Top has been the hub all along, whatever the listener was told, so asking for the shop does
    // nothing.
    service.ProcessShowEventAgain(shop);
    EXPECT_EQ(Log, "1hsxh") << "he isn't there";
    service.ProcessShowEventAgain(hub);
    EXPECT_EQ(Log, "1hsxhh");
}

TEST_F(CommandTest, MayOutliveTheirProcessor)
{
    const auto running = Add('A', 1);
    Processor->Process(Event);
    // The test's own pointer keeps the command alive while it waits. When it finishes, its
    // processor is gone, and it must end quietly, without another run or a report in the log.
    Processor.reset();
    running->Finish();
    EXPECT_EQ(Log, "A");
}
