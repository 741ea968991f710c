#include "play/RandomPlayer.h"

#include "battle/run/MatchMakingService.h"
#include "cards/CardMessages.h"
#include "cloud/CloudServer.h"
#include "desktop/SimulatedStore.h"
#include "engine/ui/Button.h"
#include "harness/Victim.h"
#include "inventory/IInventoryController.h"
#include "inventory/IItemSettings.h"
#include "quests/UserLevelSettings.h"
#include "shop/IStoreWrapper.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/IUser.h"
#include "userdata/time/ITimeService.h"

#include <random>

#include <fcntl.h>

namespace Corvane {

namespace {

constexpr int Stages[] = {0, 12, 20, 30};

eng::DateTime AnyDay(eng::Generator& chance)
{
    return eng::DateTime(2027, 1, 1) + eng::TimeSpan::ofHours(chance.range(0, 365 * 24));
}

/// Net, cloud and store fail on purpose.
bool IsOfTheWorld(const std::string& errors)
{
    constexpr std::string_view Failures[]
        = {"BaseUser.UploadData()", "[RetryHelper]", "ServiceDiagnostics", "the store doesn't answer"};
    return std::ranges::any_of(
        Failures, [&](std::string_view failure) { return errors.find(failure) != errors.npos; });
}

/// In one step: whoever is killed then leaves both whole.
void Swap(const std::string& folder, const std::string& other)
{
    if (renameat2(AT_FDCWD, folder.c_str(), AT_FDCWD, other.c_str(), RENAME_EXCHANGE) != 0)
        throw eng::Error(eng::ErrorKind::InputOutput, "can't swap " + folder + " with " + other);
}

} // namespace

double AnyFrame(eng::Generator& chance)
{
    constexpr double Frames[] = {0.02, 0.04, 0.06};
    return Frames[chance.range(size_t(0), std::size(Frames))];
}

RandomPlayer::RandomPlayer(const std::string& folder, uint32_t seed, TestServer* cloud, Who who)
    : m_Chance(seed)
    , m_Folder(folder)
    , m_StagesWon(who == Who::Beginner ? 0 : Stages[m_Chance.range(size_t(0), std::size(Stages))])
    , m_NeedsTutorials(who == Who::Beginner || (m_StagesWon == 0 && Chance(0, 1) == 0))
    , m_Frame(AnyFrame(m_Chance))
    , m_Cloud(cloud)
    , m_Date(AnyDay(m_Chance))
    , m_Ledger(folder)
{
    Messages::Subscribe(CardMessages::JEWELER_GEM_COMBINED, {&m_Ledger, &Ledger::OnGemsGambled});
    const bool isNew = !std::filesystem::exists(folder + "/UserDataV2.json");
    OpenGame();
    if (isNew && !m_NeedsTutorials)
        m_Player->HasWon(m_StagesWon);
    GrowRich();
}

void RandomPlayer::DoSomething()
{
    const int what = Chance(0, 1000); // a start takes longer than hundreds of taps
    if (what == 0) {
        Note("restart");
        CloseGame();
        OpenGame();
    } else if (what == 1) {
        Note("kill");
        LoseGame();
        OpenGame();
    } else if (what <= 20) {
        ChangeWorld();
    } else if (what <= 25) {
        GrowRich();
    } else if (what <= 170) {
        Note("Escape");
        m_Player->PressBack();
    } else {
        TapSomething();
    }
    m_Player->Wait(Chance(0, 50) == 0 ? 30 : m_Chance.range(0., 1.5));
    if (eng::App::current().isQuitting()) { // he said so
        if (const std::string& failure = eng::App::current().failure(); !failure.empty())
            Complain(failure);
        CloseGame();
        OpenGame();
    }
    LookForAWayOn();
    const bool isInBattle = m_Player->Service<MatchMakingService>().IsMatchRunning();
    if (const std::string fault = isInBattle ? "" : m_Ledger.Look(); !fault.empty()) // cards end with it
        Complain(fault);
    const std::string errors = std::exchange(m_Player->Errors, "");
    if (!errors.empty() && !IsOfTheWorld(errors))
        Complain(errors);
}

// --- his devices

void RandomPlayer::OpenGame()
{
    const auto letAnswersCome = m_Cloud ? &TestServer::LetAnswersCome : [] { };
    m_Player.emplace(HeadlessGame::Phone{.NeedsTutorials = m_NeedsTutorials,
        .SaveFolder = m_Folder,
        .Frame = m_Frame,
        .Reach = m_Cloud ? eng::Reach::ThisMachine : eng::Reach::Nowhere,
        .BeforeFrame = letAnswersCome,
        .Date = m_Date});
    m_Player->WaitUntil(
        [this] {
            const auto* sceneries = m_Player->Context().Services().Get<ISceneryService>();
            return sceneries && sceneries->IsTopSceneryReady();
        },
        "the first scenery");
    const LocalSaveFate fate = m_Player->Service<IUser>().GetLocalSaveFate();
    if (fate == LocalSaveFate::Lost || fate == LocalSaveFate::Restored)
        Complain("the saved game is damaged");
}

void RandomPlayer::CloseGame()
{
    m_Player.reset();
    constexpr double Days[] = {0, 0.3, 1, 3, 30, 400, -1, -400}; // somebody sets the clock, too
    m_Date = m_Date + eng::TimeSpan::ofDays(Days[m_Chance.range(size_t(0), std::size(Days))]);
}

void RandomPlayer::LoseGame()
{
    eng::dataFiles().exists("UserDataV2.json"); // waits until all is written
    const TemporaryFolder disk;
    std::filesystem::copy(m_Folder, disk.Path(), std::filesystem::copy_options::recursive);
    if (m_Cloud)
        m_Cloud->SetMood(TestServer::Mood::HangsUp);
    m_Player.reset();
    if (m_Cloud)
        m_Cloud->Wake();
    Swap(disk.Path(), m_Folder);
}

void RandomPlayer::ChangeWorld()
{
    StoreMood& store = dynamic_cast<SimulatedStore&>(m_Player->Service<IBillingService>()).Mood;
    const int what = Chance(0, m_Cloud ? 4 : 2);
    if (what == 0) {
        Note("another store");
        store = {.AsksPlayer = Chance(0, 1) == 0,
            .IsSilent = Chance(0, 3) == 0,
            .Delay = m_Chance.range(0., 20.),
            .Refuses = 0.2,
            .Defers = 0.2,
            .Forgets = 0.2,
            .Repeats = 0.2,
            .Lies = 0.2};
    } else if (what == 1) {
        Note("an honest store");
        store = {};
    } else if (what == 2) {
        constexpr double Hours[] = {1, 8, 24, 72, 24 * 30, 24 * 400};
        const double hours = Hours[m_Chance.range(size_t(0), std::size(Hours))];
        Note(std::to_string(static_cast<int>(hours)) + " hours later");
        auto& time = m_Player->Service<ITimeService>();
        time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofHours(hours));
    } else if (what == 3) {
        Note("a bad net");
        m_Cloud->SetMood(
            static_cast<TestServer::Mood>(Chance(0, static_cast<int>(TestServer::Mood::HangsUp))));
    } else {
        Note("a good net");
        m_Cloud->Wake();
    }
}

// --- what he does

void RandomPlayer::GrowRich()
{
    ItemList purse; // enough for most things, now and then
    for (const char* item :
        {"Coins", "Gems", "Energy", "Stardust", "Metal Dust", "Arena Ticket", "Dungeon Ticket",
            "Wheel Ticket", "Lantern Ticket", "Card Ticket", "Feast Dice", "Rockets", "Pies", "Provisions"})
        purse.push_back({Named<ItemSettingsID>(std::string("Items/Currencies/") + item), Chance(0, 3) * 500});
    const ItemSettingsID& experience = SettingsManager::Get<UserLevelSettings>()->m_XpItem;
    purse.push_back({experience, Chance(0, 12) * 500}); // levels open more of the game
    m_Player->Service<IInventoryController>().ClaimReward(purse);
}

void RandomPlayer::TapSomething()
{
    const auto free = m_Player->FreeButtons();
    if (free.empty()) { // a battle, or somebody waits for a tap anywhere
        const eng::Vec2 pixel(Chance(100, 980), Chance(100, 1800));
        Note("the field");
        m_Player->Drag(pixel, pixel + eng::Vec2(Chance(-300, 300), Chance(-300, 300)));
        return;
    }
    const auto& [button, pixel] = free[m_Chance.range(size_t(0), free.size())];
    Note(eng::path(button));
    m_Player->Tap(pixel);
}

/// A screen that nobody leaves for long may have no way out.
void RandomPlayer::LookForAWayOn()
{
    constexpr int Patience = 200, PatienceInBattle = 3000;
    const std::string place = m_Player->Scenery();
    if (place != m_Place) {
        m_Place = place;
        m_StepsHere = 0;
    }
    if (++m_StepsHere < (place == "Battle" ? PatienceInBattle : Patience))
        return;
    m_StepsHere = 0;
    const auto isElsewhere = [&] { return m_Player->Scenery() != place; };
    for (int i = 0; i < 5 && !isElsewhere(); ++i) {
        m_Player->Service<ISceneryService>().TryRequestBack();
        m_Player->Wait(2);
    }
    for (int i = 0; i < 20 && !isElsewhere(); ++i)
        for (const auto& [button, pixel] : m_Player->FreeButtons()) {
            m_Player->Tap(pixel);
            m_Player->Wait(2);
            if (isElsewhere())
                break;
        }
    if (!isElsewhere())
        Complain("there is no way on from " + place);
}

void RandomPlayer::GetAllOrders()
{
    if (m_Cloud)
        m_Cloud->Wake();
    CloseGame();
    OpenGame();
    auto& store = dynamic_cast<SimulatedStore&>(m_Player->Service<IBillingService>());
    store.Mood = {.AsksPlayer = false};
    for (int i = 0; i < 5; ++i) { // the first answer may be that somebody has to agree
        m_Player->Service<IStoreWrapper>().RefreshPurchases();
        m_Player->Wait(5);
    }
    for (const StoreOrder& order : store.GetOrders())
        if (order.State != StoreOrderState::Confirmed)
            Complain("paid and never delivered: " + order.Product.Id);
}

// --- his diary

void RandomPlayer::Note(const std::string& what)
{
    m_Steps.push_back(m_Player->Scenery() + ": " + what);
    if (m_Steps.size() > 12)
        m_Steps.pop_front();
}

void RandomPlayer::Complain(const std::string& fault)
{
    m_Faults += fault + "\nafter\n";
    for (const std::string& step : m_Steps)
        m_Faults += "  " + step + "\n";
}

void TapAtRandom(int taps, uint32_t seed)
{
    std::optional<CloudServer> cloud;
    const TemporaryFolder folder;
    if (seed % 3 == 0)
        cloud.emplace().Join(folder.Path(), "anna-of-the-wall");
    RandomPlayer player(folder.Path(), seed, cloud ? &*cloud : nullptr);
    for (int i = 0; i < taps; ++i) {
        player.DoSomething();
        if (const std::string faults = player.TakeFaults(); !faults.empty())
            ADD_FAILURE() << "step " << i << ": " << faults;
    }
    player.GetAllOrders();
    EXPECT_EQ(player.TakeFaults(), "");
}

void KillRandomPlayer(int kills, uint32_t seed)
{
    constexpr const char* HasStarted = "started";
    const TemporaryFolder folder;
    std::mt19937 random(seed);
    const auto hear = [](const std::string& told) {
        if (told != HasStarted)
            ADD_FAILURE() << told;
    };
    for (int i = 0; i < kills && !testing::Test::HasFailure(); ++i) {
        SCOPED_TRACE("after " + std::to_string(i) + " kills");
        harness::Victim game([&](const harness::Victim::Tell& tell) {
            RandomPlayer player(folder.Path(), seed + static_cast<uint32_t>(i), nullptr);
            tell(HasStarted);
            for (;;) {
                player.DoSomething();
                if (const std::string faults = player.TakeFaults(); !faults.empty())
                    tell(faults);
            }
        });
        const std::optional<std::string> told = game.next();
        ASSERT_TRUE(told) << "the game doesn't start";
        hear(*told);
        game.killAfter(std::exponential_distribution(1.)(random), hear);
    }
}

} // namespace Corvane
