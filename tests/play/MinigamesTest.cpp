#include "play/Player.h"

#include "designer/TemporaryFolder.h"
#include "engine/data/DescribedJson.h"
#include "events/eventery/EventeryService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemCategory.h"
#include "minigames/cards/MiniGameCardsBehaviour.h"
#include "minigames/core/LateTicketsData.h"
#include "minigames/core/MiniGamesService.h"
#include "minigames/dice/MiniGameDiceBehaviour.h"
#include "minigames/orbs/MiniGameOrbBehaviour.h"
#include "minigames/wheel/MiniGameWheelBehaviour.h"
#include "offers/special/SpecialOfferService.h"
#include "quests/system/QuestSystemService.h"
#include "settings/CheckedClass.h"
#include "shop/IPurchaseService.h"
#include "shop/ProductDelivery.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/LocalSave.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

using Amounts = std::unordered_map<ItemSettingsID, int>;

/// Somebody in whose hub a game of the fair runs, with tickets for it.
template <class Behaviour> struct Guest : Player {
    const EventeryEventSettingId Event;

    explicit Guest(const char* event)
        : Event(Named<EventeryEventSettingId>(std::string("Eventery/Events/") + event))
    {
        const eng::DateTime now = Service<ITimeService>().GetTime(Event->TimeType);
        Service<EventeryService>().StartEvent(Event, now + eng::TimeSpan::ofDays(3));
        Give(300);
    }
    Behaviour& Game() const { return *Service<MiniGamesService>().template Find<Behaviour>(Event); }
    const MiniGameBaseSettings& Settings() const { return Game().BaseSettings(); }
    void Give(int tickets) const
    {
        Service<IInventoryController>().ClaimReward({{Settings().m_CurrencySettingId, tickets}});
    }
    Amounts Owned() const
    {
        Amounts amounts;
        for (const int category : {ItemCategory::Currency, ItemCategory::Chest, ItemCategory::Unit})
            for (const ItemPointer& item : Service<IInventoryController>().GetItems(category))
                amounts[item->GetSettingsID()] += item->GetCount();
        return amounts;
    }
};

/// All that the player would miss, from the living game or from what the next start would find.
std::string Possessions(const DependencyLocator& modules)
{
    std::string text;
    for (const DataModule* module : modules.GetAll<DataModule>())
        if (module->Slot().Key.ends_with("Inv"))
            text += eng::toJson(*module, {.savedOnly = true}).toText() + "\n";
    return text;
}

struct Move {
    ItemList Won;
    int Price = 1; // tickets
};

/// Makes moves, and looks after each at what a start would find if the game were killed right then.
template <class Behaviour>
void PlayAndLookAtTheDisk(const char* event, const std::function<Move(Behaviour&)>& move)
{
    Guest<Behaviour> guest(event);
    eng::sharedRandom().seed(21);
    Behaviour& game = guest.Game();
    game.GetBoard();
    guest.Wait(0.1);
    const auto state = [&](const DependencyLocator& modules, const auto& data) {
        return eng::toJson(data).toText() + "\n" + Possessions(modules);
    };
    const auto living = [&] { return state(guest.Context().UserData(), game.Data()); };
    const auto saved = [&] {
        UserDocument document;
        document.Read(LocalSave().Read().value());
        document.Load(nullptr);
        auto& events = *document.GetLocator().Require<EventeryUserData>();
        using Data = std::remove_cvref_t<decltype(game.Data())>;
        return state(document.GetLocator(), *events.Find(guest.Event)->template LoadData<Data>());
    };

    for (int i = 0; i < 60; ++i) {
        const std::string before = living();
        Amounts expected = guest.Owned();
        ASSERT_EQ(saved(), before) << "before move " << i;
        const Move done = move(game);
        ASSERT_EQ(saved(), before) << "within move " << i << " nothing may be written yet";
        guest.Wait(0.06);
        ASSERT_EQ(saved(), living()) << "after move " << i;
        expected[guest.Settings().m_CurrencySettingId] -= done.Price;
        for (const InventoryItemCreateData& item : done.Won)
            expected[item.Sid] += item.Count;
        ASSERT_EQ(guest.Owned(), expected) << "paid and won once, by move " << i;
    }
    EXPECT_EQ(guest.Errors, "");
}

TEST(Minigames, AreSavedMoveByMove)
{
    PlayAndLookAtTheDisk<MiniGameWheelBehaviour>(
        "Harvest Wheel", [](MiniGameWheelBehaviour& game) { return Move{game.TrySpin()->Rewards}; });
}
TEST(Minigames, SaveEachLantern)
{
    PlayAndLookAtTheDisk<MiniGameOrbBehaviour>(
        "Lantern Night", [](MiniGameOrbBehaviour& game) { return Move{{game.TryRoll()->Reward}}; });
}
TEST(Minigames, SaveEachCard)
{
    PlayAndLookAtTheDisk<MiniGameCardsBehaviour>("Buried Cards", [](MiniGameCardsBehaviour& game) {
        const auto& cards = game.GetBoard().Cards();
        const auto closed = std::ranges::find(cards, false, &MiniGameCardValue::IsTurned);
        const MiniGameCardValue card = game.TryFlip(static_cast<size_t>(closed - cards.begin()))->Card;
        return Move{card.CardType == ECardType::Reward ? ItemList{card.Reward} : ItemList()};
    });
}
TEST(Minigames, SaveEachThrow)
{
    PlayAndLookAtTheDisk<MiniGameDiceBehaviour>("Dice Feast", [](MiniGameDiceBehaviour& game) {
        if (game.GetBoard().GetBonus())
            return Move{{game.TrySpinBonus()->Reward}, 0};
        const int bet = game.GetBoard().GetBet();
        return Move{game.TryThrow()->Rewards, bet};
    });
}

struct Toy {
    const char *Event, *Scenery, *Button;
};
constexpr Toy Toys[] = {{"Harvest Wheel", "WheelGame", "Spin"}, {"Lantern Night", "LanternGame", "Light"},
    {"Night of Masks", "DragonGame", "Light"}, {"Midsummer", "FireworksGame", "Light"},
    {"Buried Cards", "CardGame", "Card 5"}, {"Dice Feast", "DiceGame", "Throw"}};

/// The phone dies in the middle of a spin: the next start has the same board, the prize, and one ticket less.
TEST(Minigames, CanBeKilledWhileTheyPlay)
{
    const auto state = [](const Player& player, const EventeryEventSettingId& event) {
        const auto* game = player.Service<MiniGamesService>().Find<BaseMiniGameBehaviour>(event);
        return (game ? eng::toJson(game->BaseData()).toText() : "no game") + "\n"
            + Possessions(player.Context().UserData());
    };
    for (const Toy& toy : Toys) {
        SCOPED_TRACE(toy.Event);
        const TemporaryFolder saves;
        EventeryEventSettingId event;
        std::string killed;
        {
            Guest<BaseMiniGameBehaviour> guest(toy.Event);
            event = guest.Event;
            eng::detach(guest.Service<MiniGamesService>().Open(event));
            guest.ComeTo(toy.Scenery);
            guest.Wait(2); // until all lies there
            guest.Tap(toy.Button);
            guest.Wait(0.5);
            EXPECT_EQ(guest.Game().GetTickets(), 299);
            std::filesystem::copy(guest.Folder.Path(), saves.Path(),
                std::filesystem::copy_options::recursive | std::filesystem::copy_options::overwrite_existing);
            killed = state(guest, event);
        }
        Player::Phone phone;
        phone.SaveFolder = saves.Path();
        Player player(phone);
        player.WaitUntil([&] { return player.Root->IsStarted(); }, "the saved game");
        EXPECT_EQ(state(player, event), killed) << "before the hub opens a chest that was won";
        player.WaitForFirstScenery();
        EXPECT_EQ(player.Errors, "");
    }
}

/// Whatever left it there: an event that ended while the game was closed, or a battery.
TEST(Minigames, LeaveChestsThatOpenAtTheHub)
{
    Player player;
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Chests/Wooden Chest"), 2}});
    player.CloseGame();
    player.OpenGame();
    player.ComeTo("Reward");
    EXPECT_EQ(player.Service<IInventoryController>().GetItemsCountByCategory(ItemCategory::Chest), 0);
    EXPECT_EQ(player.Errors, "");
}

/// Whoever can't wait taps again, and is at the end of the move at once.
TEST(Minigames, LetATapSkipWhatTheyShow)
{
    for (const Toy& toy : Toys) {
        SCOPED_TRACE(toy.Event);
        Guest<BaseMiniGameBehaviour> guest(toy.Event);
        eng::detach(guest.Service<MiniGamesService>().Open(guest.Event));
        guest.ComeTo(toy.Scenery);
        guest.Wait(2); // until all lies there
        guest.Tap(toy.Button);
        guest.Wait(0.3);
        EXPECT_TRUE(guest.Sees("Skip"));
        guest.Tap(eng::Vec2(540, 1000));
        guest.WaitUntil([&] { return !guest.Sees("Skip"); }, "the end of the move", 1);
        EXPECT_EQ(guest.Errors, "");
    }
}

/// A long press throws on by itself, through bonus games and chests, until a tap or the last of the dice.
TEST(Minigames, ThrowAgainAndAgain)
{
    Guest<MiniGameDiceBehaviour> guest("Dice Feast");
    const auto left = [&] { return guest.Game().GetTickets(); };
    const auto holdThrow = [&] {
        guest.ComeTo("DiceGame");
        guest.Hold(guest.PixelOf("Throw"));
        guest.Wait(0.7);
        guest.LetGo();
        guest.WaitUntil([&, first = left()] { return left() < first; }, "the next throw", 20);
    };
    eng::sharedRandom().seed(12); // none of the first throws meets a game of its own
    eng::detach(guest.Service<MiniGamesService>().Open(guest.Event));
    holdThrow();
    for (int moment = 0; moment < 5; ++moment) {
        guest.Wait(0.5 + 0.07 * moment);
        guest.Tap(moment % 2 == 0 ? eng::Vec2(540, 1000) : guest.PixelOf("Stop"));
        guest.Wait(1);
        const int before = left();
        guest.Wait(8);
        EXPECT_EQ(left(), before) << "a tap has ended it, " << moment;
        holdThrow();
    }

    guest.Service<IInventoryController>().Consume({{guest.Settings().m_CurrencySettingId, left() - 12}});
    std::set<std::string> met;
    for (int i = 0; i < 1000 && (left() > 0 || guest.Scenery() != "DiceGame"); ++i) {
        const std::string scenery = guest.Scenery();
        met.insert(scenery);
        guest.ComeTo(scenery);
        if (scenery == "DiceGame" || scenery != guest.Scenery())
            continue;
        if (scenery == "Reward")
            guest.Tap("Go on");
        else if (guest.Game().GetBoard().GetBonus()) {
            guest.Tap("Spin");
            guest.Wait(4);
            guest.Tap(eng::Vec2(540, 1000)); // the prize, as one takes things
        }
    }
    EXPECT_GT(met.size(), 1u) << "bonus games, at least";
    EXPECT_EQ(left(), 0);
    guest.Wait(8);
    EXPECT_EQ(guest.Scenery(), "DiceGame") << "the market comes only to who asks for more";
    EXPECT_FALSE(guest.Sees("Stop"));
    EXPECT_EQ(guest.Errors, "");
}

TEST(Minigames, TellWhenTheFirstOneOpens)
{
    Player player;
    player.HasWon(6);
    player.Wait(3);
    player.Tap("Minigame");
    player.Wait(1);
    EXPECT_TRUE(player.Sees("From stage 9"));
    EXPECT_EQ(player.Errors, "");
}

/// Quests come with the event, bring its tickets, and go with it.
TEST(Minigames, GiveTicketsForQuests)
{
    Guest<MiniGameWheelBehaviour> guest("Harvest Wheel");
    auto& quests = guest.Service<QuestSystemService>();
    const QuestVendor& vendor = quests.GetVendor(guest.Settings().m_QuestSystemVendorSettingId);
    guest.WaitUntil([&] { return vendor.GetQuests().size() == 5; }, "the quests");
    guest.CloseGame();
    guest.OpenGame();
    guest.WaitForFirstScenery();
    EXPECT_EQ(guest.Service<QuestSystemService>()
                  .GetVendor(guest.Settings().m_QuestSystemVendorSettingId)
                  .GetQuests()
                  .size(),
        5u);
}

TEST(Minigames, CallOnlyWhileSomethingWaits)
{
    Guest<MiniGameWheelBehaviour> guest("Harvest Wheel");
    EXPECT_EQ(guest.Game().GetNews(), EventNews::Waiting) << "the day's free ticket";
    eng::detach(guest.Service<IPurchaseService>().BuyShopProduct(guest.Settings().m_MarketProducts.front()));
    guest.WaitUntil([&] { return !guest.Game().IsFreeTicketAvailable(); }, "the free ticket");
    EXPECT_EQ(guest.Game().GetNews(), EventNews::New);
}

TEST(Minigames, CountDownOnlyToTicketsThatStillCome)
{
    Guest<MiniGameWheelBehaviour> guest("Harvest Wheel");
    const ShopProductSettingsId gift = guest.Settings().m_MarketProducts.front();
    const eng::DateTime end = guest.Game().GetEndDateLocal();
    guest.Service<EventeryService>().Changed.tell();
    guest.Wait(2);
    guest.Tap("Minigame");
    guest.ComeTo("WheelGame");
    for (const bool comes : {true, false}) {
        guest.Service<IPurchaseService>().SetProductPriceTier(
            gift, 2, comes ? end - eng::TimeSpan::ofHours(1) : end);
        guest.Tap("More tickets");
        guest.ComeTo("MiniGameMarket");
        EXPECT_EQ(guest.Sees("Wheel Gift"), comes);
        guest.Tap("Close");
        guest.ComeTo("WheelGame");
    }
}

TEST(Minigames, HandOverAWonChestWhenTheyEnd)
{
    Guest<MiniGameWheelBehaviour> guest("Harvest Wheel");
    const RewardStep& first = guest.Settings().m_WinCountRewards.front();
    const InventoryItemCreateData& chest = first.Rewards.front();
    guest.Game().BaseData().AddBigRewardProgress(first.Goal);
    const int before = guest.Owned()[chest.Sid];
    auto& time = guest.Service<ITimeService>();
    time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(4));
    guest.Wait(4);
    EXPECT_EQ(guest.Owned()[chest.Sid], before + chest.Count);
}

TEST(Minigames, TakeTheirPagesWithThem)
{
    struct Case {
        const char *Button, *Scenery;
    };
    for (const Case& c : {Case{"Quests", "MiniGameQuests"}, Case{"All prizes", "MiniGamePrizes"},
             Case{"More tickets", "MiniGameMarket"}}) {
        SCOPED_TRACE(c.Scenery);
        Guest<MiniGameWheelBehaviour> guest("Harvest Wheel");
        eng::detach(guest.Service<MiniGamesService>().Open(guest.Event));
        guest.ComeTo("WheelGame");
        guest.Tap(c.Button);
        guest.ComeTo(c.Scenery);
        auto& time = guest.Service<ITimeService>();
        time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(4));
        guest.WaitUntil(
            [&] { return guest.Scenery() != c.Scenery && guest.Scenery() != "WheelGame"; }, "the way back");
        EXPECT_EQ(guest.Errors, "");
    }
}

/// The bar has room for five chests, and moves on. All of them have a page.
TEST(Minigames, TellOfAllTheirPrizes)
{
    Guest<MiniGameWheelBehaviour> guest("Harvest Wheel");
    const auto gems = Named<ItemSettingsID>("Items/Currencies/Gems");
    auto& prizes = const_cast<MiniGameBaseSettings&>(guest.Settings()).m_WinCountRewards;
    RewardStep& last = prizes.emplace_back();
    last.Goal = 6;
    last.Rewards = {{gems, 50}};
    guest.Game().BaseData().AddBigRewardProgress(6);
    eng::detach(guest.Service<MiniGamesService>().Open(guest.Event));
    guest.ComeTo("WheelGame");
    EXPECT_TRUE(guest.Sees("Chest 5 > 5"));
    for (size_t i = 0; i + 1 < prizes.size(); ++i)
        guest.Game().BaseData().Chests().Add(i);
    const int before = guest.Owned()[gems];
    guest.Tap("All prizes");
    guest.ComeTo("MiniGamePrizes");
    guest.Tap("Claim");
    guest.ComeTo("Reward");
    EXPECT_EQ(guest.Owned()[gems], before + 50);
    guest.WaitUntil(
        [&] {
            if (guest.Scenery() == "Reward")
                guest.Tap({540, 1700});
            return guest.Scenery() == "MiniGamePrizes";
        },
        "the end of the reward", 20);
    guest.Wait(1.5);
    guest.Tap("Close");
    guest.ComeTo("WheelGame");
    EXPECT_TRUE(guest.Sees("Chest 5 > 6"));
    EXPECT_EQ(guest.Errors, "");
}

TEST(Minigames, BeginAnewWithoutOldPoints)
{
    Player player;
    player.Service<IInventoryController>().ClaimReward(
        {{Named<ItemSettingsID>("Items/Currencies/Pies"), 5000}});
    const auto event = Named<EventeryEventSettingId>("Eventery/Events/Dice Feast");
    const eng::DateTime now = player.Service<ITimeService>().GetTime(event->TimeType);
    player.Service<EventeryService>().StartEvent(event, now + eng::TimeSpan::ofDays(3));
    EXPECT_EQ(player.Service<MiniGamesService>().Find<MiniGameDiceBehaviour>(event)->GetProgress(), 0);
}

TEST(Minigames, KnowWhatTheirScreensHaveRoomFor)
{
    using Settings = MiniGameDiceSettings;
    struct Case {
        const char* Why;
        std::function<void(Settings&)> Change;
        size_t Mistakes;
    };
    const Case cases[] = {
        {"as it is", [](Settings&) {}, 0},
        {"a prize too few", [](Settings& feast) { feast.m_Wheel.TileTiers.pop_back(); }, 1},
        {"a prize too many", [](Settings& feast) { feast.m_Roulette.TileTiers.push_back(0); }, 1},
        {"nothing multiplies", [](Settings& feast) { feast.m_Slot.Multipliers.clear(); }, 0},
        {"an empty chest", [](Settings& feast) { feast.m_WinCountRewards[2].Rewards.clear(); }, 1},
        {"chests that don't rise", [](Settings& feast) { feast.m_WinCountRewards[2].Goal = 1; }, 1},
        {"a fourth multiplier", [](Settings& feast) { feast.m_Slot.Multipliers.resize(4); }, 1},
    };
    for (const Case& c : cases) {
        Guest<MiniGameDiceBehaviour> guest("Dice Feast");
        auto& feast = const_cast<Settings&>(guest.Game().Setting());
        c.Change(feast);
        size_t mistakes = MistakesOf(feast).size();
        for (const RewardStep& chest : feast.m_WinCountRewards)
            mistakes += MistakesOf(chest).size();
        EXPECT_EQ(mistakes, c.Mistakes) << c.Why;
    }
}

/// Tickets of a game that is over are worth something else, once.
TEST(Minigames, TurnLeftTicketsIntoCoins)
{
    Player player;
    auto& inventory = player.Service<IInventoryController>();
    const auto tickets = Named<ItemSettingsID>("Items/Currencies/Wheel Ticket");
    const auto pies = Named<ItemSettingsID>("Items/Currencies/Pies");
    const auto coins = Named<ItemSettingsID>("Items/Currencies/Coins");
    inventory.ClaimReward({{tickets, 3}, {pies, 40}});
    const int before = inventory.GetItemsCountByID(coins);
    const auto& games = player.Service<MiniGamesService>();
    EXPECT_EQ(games.ConvertLeftovers().size(), 1u) << "pies are only worth something at the feast";
    EXPECT_EQ(inventory.GetItemsCountByID(coins), before + 150);
    EXPECT_EQ(inventory.GetItemsCountByID(tickets) + inventory.GetItemsCountByID(pies), 0);
    EXPECT_FALSE(games.HasLeftovers());
}

/// Whatever brings them: tickets that come while their game is on are for that game.
TEST(Minigames, KeepTheTicketsOfTheRunThatIsOn)
{
    struct Case {
        const char* Why;
        bool IsTimeKnown, IsOpened, IsOtherOn;
        int Left, LeftInTheEnd;
    };
    const Case cases[] = {
        {"the player hasn't looked at it yet", true, false, false, 300, 300},
        {"he has", true, true, false, 300, 0},
        {"the clock stood still: it may have been over", false, true, false, 300, 300},
        {"another version has one more game", true, true, true, 300, 300},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        Guest<MiniGameWheelBehaviour> guest("Harvest Wheel");
        auto& time = guest.Service<ITimeService>();
        auto& inventory = guest.Service<IInventoryController>();
        const ItemSettingsID ticket = guest.Settings().m_CurrencySettingId;
        const auto pass = [&](eng::TimeSpan span) { time.SetServerTimeUtc(time.UtcNow() + span); };
        const auto left = [&] {
            guest.Service<MiniGamesService>().ConvertLeftovers();
            return inventory.GetItemsCountByID(ticket);
        };
        inventory.Consume({{ticket, 300}});
        guest.Context().UserData<LateTicketsData>().Forget(ticket);
        if (c.IsTimeKnown)
            pass(eng::TimeSpan::ofSeconds(1));
        if (c.IsOpened)
            guest.Game().SetScreenOpenData();
        if (c.IsOtherOn)
            guest.Context()
                .UserData<EventeryUserData>()
                .FindOrAdd(EventeryEventSettingId(eng::Guid::random()))
                .Reset(time.UtcNow() + eng::TimeSpan::ofDays(9), time.UtcNow());
        guest.Give(300);
        EXPECT_EQ(left(), c.Left);
        pass(eng::TimeSpan::ofDays(4));
        guest.Wait(4);
        EXPECT_EQ(left(), c.LeftInTheEnd);
    }
}

/// The feast's own offer comes with it, and goes with it.
TEST(Minigames, OfferDiceAtTheFeast)
{
    Player player;
    player.HasWon(12);
    if (player.Scenery() == "ActUnlocked") // as long as it's open, no other news comes
        player.WaitFor(player.Service<ISceneryService>().CloseTopScenery());
    auto& time = player.Service<ITimeService>();
    const auto wait = [&](double days) {
        time.SetServerTimeUtc(time.UtcNow() + eng::TimeSpan::ofDays(days));
        player.Wait(4);
    };
    const auto feast = Named<EventeryEventSettingId>("Eventery/Events/Dice Feast");
    const auto& events = player.Service<EventeryService>();
    for (int day = 0; day < 13 && !events.IsRunning(feast); ++day)
        wait(1);
    eng::detach(player.Service<MiniGamesService>().Open(feast));
    player.ComeTo("DiceGame");
    player.WaitUntil([&] { return player.Sees("Full Oven"); }, "the offer");
    player.Tap("Full Oven");
    player.ComeTo("Offer");
    EXPECT_TRUE(player.Sees("100"));
    wait(4);
    EXPECT_FALSE(player.Service<SpecialOfferService>().IsOfferRunning(
        Named<SpecialOfferSettingID>("SpecialOffer/Full Oven")));

    const auto dice = Named<ItemSettingsID>("Items/Currencies/Feast Dice");
    const auto& inventory = player.Service<IInventoryController>();
    player.Service<MiniGamesService>().ConvertLeftovers();
    const auto oven = Named<ShopProductSettingsId>("Shop/Offers/Full Oven");
    DeliverProduct(player.Context(), {*oven, oven->m_PriceTiers.front()}, [] { }); // the store was slow
    player.Service<MiniGamesService>().ConvertLeftovers();
    EXPECT_EQ(inventory.GetItemsCountByID(dice), 100) << "they wait for the next feast";
    for (int day = 0; day < 30 && !events.IsRunning(feast); ++day)
        wait(1);
    EXPECT_EQ(inventory.GetItemsCountByID(dice), 100);
    eng::detach(player.Service<MiniGamesService>().Open(feast));
    player.WaitUntil([&] { return player.Scenery() == "DiceGame"; }, "the next feast");
    wait(4);
    player.Service<MiniGamesService>().ConvertLeftovers();
    EXPECT_EQ(inventory.GetItemsCountByID(dice), 0) << "like all others";
    EXPECT_EQ(player.Errors, "");
}

} // namespace
} // namespace Corvane
