#include "play/KilledDungeon.h"

#include "abilities/bonus/BonusAbilityRollData.h"
#include "abilities/bonus/ICardChooser.h"
#include "battle/run/StagePlayer.h"
#include "battle/run/UnfinishedRun.h"
#include "castle/campaign/CastleService.h"
#include "engine/data/Random.h"
#include "events/IEventeryService.h"
#include "events/dungeon/DungeonEventBehaviour.h"
#include "events/eventery/EventeryUserData.h"
#include "harness/Victim.h"
#include "inventory/IInventoryController.h"
#include "inventory/items/CurrencyInventory.h"
#include "play/EasyDungeon.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/IUser.h"
#include "userdata/LocalSave.h"

#include <random>

namespace Corvane {
namespace {

struct FirstCard final : ICardChooser {
    void Choose(BonusAbilityRollData& roll) override { roll.SelectItems({roll.RolledItems.front()}); }
};

/// What a start finds, and what it makes of it.
struct Possessions {
    int Tickets = 0, Stardust = 0, Best = 0;
    bool HasWon = false, IsInRun = false; // that wasn't over
    bool IsTicketSpent = false;
    eng::DateTime NextDay; // that brings tickets
};

Possessions Look(const DependencyLocator& player, const DungeonEventUserData& dungeon)
{
    const auto count = [&](const char* item) {
        return player.Require<CurrencyInventory>()->GetItemCount(
            Named<ItemSettingsID>(std::string("Items/Currencies/") + item), false);
    };
    return {count("Dungeon Ticket"), count("Stardust"), dungeon.GetHighestWinFloorIndex() + 1,
        dungeon.GetWonFloors() > 0, dungeon.IsInRun(), !player.Require<UnfinishedRunData>()->IsRefundable(),
        dungeon.GetNextReset()};
}

Possessions OnDisk(const std::string& save)
{
    UserDocument player;
    player.Read(save);
    player.Load(nullptr);
    player.GetLocator().Require<CurrencyInventory>()->HideUnknownItems();
    auto& events = *player.GetLocator().Require<EventeryUserData>();
    EventeryEventUserData* dungeon = events.Find(EasyDungeon::Event());
    return Look(
        player.GetLocator(), dungeon ? *dungeon->LoadData<DungeonEventUserData>() : DungeonEventUserData());
}

class Adventurer : public StagePlayer {
public:
    explicit Adventurer(const std::string& saves)
        : StagePlayer(Phone{.SaveFolder = saves, .IsExact = false})
    {
        EasyDungeon::Make();
        Context().Services().Register(m_Cards);
        auto& castle = Service<CastleService>();
        for (const StageSettingId& stage : castle.GetMainCastleId()->Stages)
            if (castle.GetStageNumber(stage) < 15 && !castle.IsStageCleared(stage, StageDifficulty::Common))
                castle.UpdateStageData(stage, 1, 60, StageDifficulty::Common);
        WaitUntil(
            [this] { return Service<IEventeryService>().IsRunning(EasyDungeon::Event()); }, "the dungeon");
        WaitFor(Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Dungeon")).WaitForShow());
    }
    ~Adventurer() { Context().Services().Unregister(m_Cards); }

    DungeonEventBehaviour& Dungeon() const
    {
        return *Service<IEventeryService>().GetBehaviour<DungeonEventBehaviour>(EasyDungeon::Event());
    }
    Possessions Look() const { return Corvane::Look(Service<IUser>().GetDataLocator(), Dungeon().Data()); }

    /// One run. Whether it is over: some close the game in the middle.
    bool Play()
    {
        if (!Dungeon().CanPlay())
            Service<IInventoryController>().ClaimReward({Dungeon().Setting().Ticket});
        const eng::Task<> run = Service<IEventeryService>().PlayBehaviour(EasyDungeon::Event());
        const int mood = eng::sharedRandom().range(0, 8);
        bool isTired = false;
        WaitUntil(
            [&] {
                GameplayService* battle = FindRun();
                const bool now = eng::sharedRandom().range(0, 400) == 0;
                if (battle && (Scenery() == "DungeonWin" || Scenery() == "Lose")
                    && Service<ISceneryService>().IsTopSceneryReady())
                    battle->ExitGameplay();
                else if (battle && now && mood < 2)
                    battle->LeaveGameplay();
                isTired = now && mood == 2;
                return isTired || !run.pending();
            },
            "the end of the run", 600);
        return !isTired;
    }

private:
    FirstCard m_Cards;
};

// Told by the game.
constexpr const char *Right = "", *HasPlayed = "played";

/// What is wrong with the present, after what the start found.
std::string Compare(const std::optional<Possessions>& before, const Possessions& now)
{
    constexpr int StardustOfANewFloor = 5;
    std::string wrong;
    const auto expect = [&wrong](const char* what, int value, int expected) {
        if (value != expected)
            wrong += eng::format("{0} is {1}, not {2}\n", what, value, expected);
    };
    expect("a run that goes on", now.IsInRun, 0);
    expect("what the first victories have paid", now.Stardust, StardustOfANewFloor * now.Best);
    if (before) {
        expect("the best floor", now.Best, before->Best);
        constexpr int TicketsADay = 3;
        const int tickets = before->Tickets + (before->IsInRun && !before->HasWon && !before->IsTicketSpent);
        expect("the count of tickets", now.Tickets,
            now.NextDay == before->NextDay ? tickets : std::max(tickets, TicketsADay));
    }
    return wrong;
}

void Live(const std::string& saves, uint32_t seed, const harness::Victim::Tell& tell)
{
    for (;; ++seed) {
        std::string save;
        {
            const eng::Engine engine({.files = {.dataFolder = saves}});
            save = LocalSave().Read().value_or("");
        }
        Adventurer player(saves);
        std::optional<Possessions> before;
        if (!save.empty())
            before = OnDisk(save);
        tell(Compare(before, player.Look()));
        eng::sharedRandom().seed(seed);
        while (player.Play())
            tell(HasPlayed);
    }
}

} // namespace

int KillDungeons(int kills, uint32_t seed)
{
    const TemporaryFolder saves;
    std::mt19937 random(seed);
    int played = 0;
    for (int i = 0; i < kills && !testing::Test::HasFailure(); ++i) {
        harness::Victim game([&](const harness::Victim::Tell& tell) {
            Live(saves.Path(), seed + static_cast<uint32_t>(1000 * i), tell);
        });
        EXPECT_EQ(game.next().value_or("it doesn't start"), Right) << "after " << i << " kills";
        game.killAfter(std::exponential_distribution(0.4)(random), [&](const std::string& told) {
            if (told == HasPlayed)
                ++played;
            else
                EXPECT_EQ(told, Right) << "after " << i << " kills, and a close";
        });
    }
    return played;
}

} // namespace Corvane
