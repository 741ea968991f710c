#include "engine/data/DescribedJson.h"
#include "minigames/cards/CardsBoard.h"
#include "minigames/dice/DiceBoard.h"
#include "minigames/orbs/OrbBoard.h"
#include "minigames/wheel/WheelBoard.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

RaritySettingId Rarity(uint64_t number)
{
    return RaritySettingId(eng::Guid::parse(eng::format("00000000-0000-0000-0000-{0:D12}", number)).value());
}
ItemSettingsID Item(uint64_t number)
{
    return ItemSettingsID(Rarity(number).GetGuid());
}
const RaritySettingId Common = Rarity(1), Rare = Rarity(2), Best = Rarity(3);
const std::vector<HeroCard> Heroes = {{Item(50), true}, {Item(51), false}, {Item(52), true}};

MiniGameRewards Rewards(const RaritySettingId& rarity, float weight)
{
    MiniGameRewards rewards;
    rewards.Rarity = rarity;
    rewards.RarityWinProbability = weight;
    rewards.ItemRewards = {{Item(10), 100}, {Item(11), 7}, {Item(12), 1}};
    rewards.ItemGroupRewards.resize(1);
    rewards.ItemGroupRewards[0].ItemRewards = {Item(20), Item(21)};
    return rewards;
}

struct Wheel {
    using Type = EWheelTileType;
    using Data = MiniGameWheelData;
    MiniGameWheelSettings Settings;

    /// Only tiles of these types can be hit.
    explicit Wheel(std::vector<Type> hit
        = {Type::Multiplier, Type::Common, Type::Uncommon, Type::Rare, Type::Epic, Type::Legendary})
    {
        for (int type = 0; type <= static_cast<int>(Type::Legendary); ++type) {
            auto& tile = Settings.m_TileRewardsSettings.emplace_back();
            static_cast<MiniGameRewards&>(tile)
                = Rewards(Common, std::ranges::count(hit, static_cast<Type>(type)) > 0 ? 1 : 0);
            tile.TileType = static_cast<Type>(type);
        }
        Settings.m_TileStartingSetups.resize(1);
        Settings.m_TileStartingSetups[0].TileTypes = {Type::Legendary, Type::Common, Type::Rare, Type::Common,
            Type::Multiplier, Type::Uncommon, Type::Common, Type::Epic};
    }
    WheelBoard Board(Data& data) const { return {Settings, data, Heroes}; }
    static void Move(WheelBoard& board, eng::Generator& random) { board.Spin(random); }
    static std::string Describe(const WheelBoard& board)
    {
        std::string text;
        for (const WheelTile& tile : board.Tiles())
            text += eng::nameOf(tile.TileType) + tile.Reward.Sid.toText() + std::to_string(tile.Reward.Count)
                + " ";
        return text;
    }
};

struct Orbs {
    using Data = OpenedPlacesData;
    MiniGameOrbSettings Settings;

    Orbs()
    {
        Settings.m_OrbRewards = {Rewards(Common, 4), Rewards(Rare, 2), Rewards(Best, 1)};
        Settings.m_OrbBoxSettings = {Best, Common, Rare, Common, Rare, Common};
        Settings.m_MaxTier = Best;
    }
    OrbBoard Board(Data& data) const { return {Settings, data, Heroes}; }
    static void Move(OrbBoard& board, eng::Generator& random) { board.DoRoll(random); }
    static std::string Describe(const OrbBoard& board)
    {
        std::string text;
        for (const OrbBox& box : board.Boxes())
            text += box.Reward.Sid.toText() + std::to_string(box.Reward.Count) + (box.IsOpened ? "x " : " ");
        return text;
    }
};

struct Cards {
    using Data = OpenedPlacesData;
    MiniGameCardsSettings Settings;

    Cards()
    {
        Settings.m_PossibleRewards = {Rewards(Common, 1), Rewards(Best, 1)};
        Settings.m_WinningRarity = Best;
        Settings.m_CardTypeSettings.resize(3);
        Settings.m_CardTypeSettings[0].CardType = ECardType::Map;
        Settings.m_CardTypeSettings[1].Rarity = Best;
        Settings.m_CardTypeSettings[2].Rarity = Common;
        Settings.m_CardTypeSettings[2].CardCount = 10;
    }
    CardsBoard Board(Data& data) const { return {Settings, data, Heroes}; }
    static void Move(CardsBoard& board, eng::Generator& random)
    {
        size_t card;
        do
            card = random.range(size_t{0}, board.Cards().size());
        while (board.Cards()[card].IsTurned);
        board.FlipCard(card);
    }
    static std::string Describe(const CardsBoard& board)
    {
        std::string text;
        for (const MiniGameCardValue& card : board.Cards())
            text += eng::nameOf(card.CardType) + card.Reward.Sid.toText() + (card.IsTurned ? "x " : " ");
        return text;
    }
    /// Turns the first card of that kind which lies face down.
    static CardsBoard::Flip Turn(CardsBoard& board, ECardType type, const RaritySettingId& rarity = {})
    {
        const auto& cards = board.Cards();
        const auto card = std::ranges::find_if(cards, [&](const MiniGameCardValue& each) {
            return !each.IsTurned && each.CardType == type && each.Rarity == rarity;
        });
        return board.FlipCard(static_cast<size_t>(card - cards.begin()));
    }
};

struct Dice {
    using Data = MiniGameDiceData;
    using Type = EDiceGameTileType;
    MiniGameDiceSettings Settings;

    explicit Dice(std::vector<Type> tiles = {Type::ScoreReward, Type::Wheel, Type::DiceReward, Type::Slot,
                      Type::DiamondReward, Type::Roulette, Type::ScoreReward})
    {
        for (const Type type : tiles)
            Settings.m_TileSetup.emplace_back().m_TileType = type;
        Settings.m_ScoreCurrencySettingId = Item(30);
        Settings.m_ScoreRewardsPerTier = {20};
        Settings.m_DiceReward = {Item(31), 2};
        Settings.m_DiamondReward = {Item(32), 5};
        for (DiceBonusSettings* bonus : {&Settings.m_Wheel, &Settings.m_Slot, &Settings.m_Roulette}) {
            bonus->TileTiers = {0, 1, 0};
            bonus->Tiers.resize(2);
            bonus->Tiers[0].Rewards = {{Item(10), 3}, {Item(11), 4}};
            bonus->Tiers[1].Rewards = {{Item(12), 9}};
        }
        Settings.m_Slot.Multipliers.resize(1);
        Settings.m_Slot.Multipliers[0].Factor = 3;
    }
    DiceBoard Board(Data& data) const { return {Settings, data}; }
    static void Move(DiceBoard& board, eng::Generator& random)
    {
        if (board.GetBonus())
            board.SpinBonus(random);
        else
            board.ThrowDice(random);
    }
    static std::string Describe(const DiceBoard& board)
    {
        std::string text = std::to_string(board.GetTile()) + " ";
        for (const InventoryItemCreateData& prize : board.GetBonusTiles())
            text += prize.Sid.toText() + std::to_string(prize.Count) + " ";
        return text;
    }
};

template <class Game> struct EveryBoard : testing::Test { };
using Games = testing::Types<Wheel, Orbs, Cards, Dice>;
TYPED_TEST_SUITE(EveryBoard, Games);

/// Who closes the game at any time finds the board as it was, down to what lies face down.
TYPED_TEST(EveryBoard, FollowsFromWhatIsSaved)
{
    eng::sharedRandom().seed(7);
    const TypeParam game;
    typename TypeParam::Data data;
    auto board = game.Board(data);
    eng::Generator random(3);
    for (int move = 0; move < 200; ++move) {
        typename TypeParam::Data saved;
        eng::fromJson(eng::Json::parse(eng::toJson(data).toText()), saved);
        const auto again = game.Board(saved);
        ASSERT_EQ(TypeParam::Describe(again), TypeParam::Describe(board)) << "after " << move << " moves";
        TypeParam::Move(board, random);
    }
}

TEST(BoardRewards, KeepWhatLiesWhereAHeroWasLocked)
{
    MiniGameRewards rewards = Rewards(Common, 1);
    rewards.UnitCardsProbability = 1;
    int skipped = 0;
    std::vector<HeroCard> heroes = {{Item(50), false}};
    const InventoryItemCreateData instead = DrawReward(rewards, 5, 3, heroes, SkippedHeroes(skipped));
    EXPECT_NE(instead.Sid, Item(50));
    heroes[0].CanBeWon = true;
    EXPECT_EQ(DrawReward(rewards, 5, 3, heroes, SkippedHeroes(skipped)).Sid, instead.Sid);
    EXPECT_EQ(DrawReward(rewards, 5, 4, heroes, SkippedHeroes(skipped)).Sid, Item(50))
        << "others have the hero";
    EXPECT_EQ(DrawReward(rewards, 5, 4, heroes, SkippedHeroes(skipped)).Count, 10);
}

TEST(WheelBoard, EachLandingChangesTheWheel)
{
    using Type = EWheelTileType;
    struct Case {
        const char* Why;
        Type Hit;
        WheelBoard::Round Ends;
        int Wins;
    };
    const Case cases[] = {
        {"a tile climbs and doubles", Type::Rare, WheelBoard::Round::GoesOn, 0},
        {"a multiplier gives nothing and doubles all others", Type::Multiplier, WheelBoard::Round::GoesOn, 0},
        {"gold wins", Type::Legendary, WheelBoard::Round::Won, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        const Wheel game({c.Hit});
        MiniGameWheelData data;
        WheelBoard board = game.Board(data);
        const std::vector<WheelTile> before = board.Tiles();
        eng::Generator random(1);
        const WheelBoard::Landing landing = board.Spin(random);
        const WheelTile &was = before[landing.Tile], &is = landing.Changed[landing.Tile];
        EXPECT_EQ(was.TileType, c.Hit);
        EXPECT_EQ(landing.EndsRound, c.Ends);
        EXPECT_EQ(data.GetChestBarProgress(), c.Wins);
        EXPECT_EQ(landing.Rewards.empty(), c.Hit == Type::Multiplier);
        if (c.Hit != Type::Multiplier)
            EXPECT_EQ(landing.Rewards.at(0).Count, was.Reward.Count) << "what lay there before it doubled";
        if (c.Hit == Type::Rare)
            EXPECT_EQ(is.TileType, Type::Epic);
        for (size_t i = 0; i < before.size(); ++i)
            if (before[i].TileType != Type::Multiplier)
                EXPECT_EQ(landing.Changed[i].Reward.Count,
                    before[i].Reward.Count
                        * (c.Hit == Type::Multiplier || (c.Hit == Type::Rare && i == landing.Tile) ? 2 : 1));
    }
}

TEST(WheelBoard, PromisesGoldForTheLastMove)
{
    const Wheel game(
        {EWheelTileType::Common, EWheelTileType::Uncommon, EWheelTileType::Rare, EWheelTileType::Epic});
    MiniGameWheelData data;
    WheelBoard board = game.Board(data);
    eng::Generator random(2);
    const auto golden
        = [&] { return std::ranges::count(board.Tiles(), EWheelTileType::Legendary, &WheelTile::TileType); };
    const auto multipliers
        = [&] { return std::ranges::count(board.Tiles(), EWheelTileType::Multiplier, &WheelTile::TileType); };
    for (int move = 1; move <= 3; ++move) {
        EXPECT_EQ(multipliers(), 1);
        EXPECT_EQ(board.Spin(random).EndsRound, WheelBoard::Round::GoesOn);
    }
    EXPECT_EQ(multipliers(), 0);
    EXPECT_GE(golden(), 2);
    EXPECT_EQ(board.Spin(random).EndsRound, WheelBoard::Round::Lost);
    EXPECT_EQ(data.GetChestBarProgress(), 0);
    EXPECT_EQ(multipliers(), 1) << "a new round";
}

/// What the settings promise is what players get.
TEST(Chances, AreThoseOfTheWeights)
{
    eng::Generator random(11);
    const std::vector<float> weights = {1, 0, 2, 5};
    int picked[4] = {};
    for (int i = 0; i < 80000; ++i)
        ++picked[PickPlace(weights, random)];
    EXPECT_NEAR(picked[0], 10000, 400); // four times the deviation to expect
    EXPECT_EQ(picked[1], 0);
    EXPECT_NEAR(picked[2], 20000, 500);
    EXPECT_NEAR(picked[3], 50000, 560);
}

TEST(OrbBoard, LeadsTheLightOverClosedLanterns)
{
    const Orbs game;
    OpenedPlacesData data;
    OrbBoard board = game.Board(data);
    eng::Generator random(5);
    int wins = 0;
    for (int i = 0; i < 500; ++i) {
        const std::vector<OrbBox> before = board.Boxes();
        const auto closed = std::ranges::count(before, false, &OrbBox::IsOpened);
        const OrbBoard::Roll roll = board.DoRoll(random);
        const std::vector<size_t>& path = roll.OrbIndexPath;
        EXPECT_TRUE(closed == 1 ? path.size() == 1 : path.size() == 4 || path.size() == 5) << path.size();
        EXPECT_EQ(std::ranges::adjacent_find(path), path.end());
        for (const size_t box : path)
            EXPECT_FALSE(before[box].IsOpened);
        EXPECT_EQ(roll.Reward.Sid, before[path.back()].Reward.Sid);
        EXPECT_EQ(roll.LegendaryOpen, path.back() == 0);
        wins += roll.LegendaryOpen;
        EXPECT_EQ(data.GetChestBarProgress(), wins);
        EXPECT_EQ(std::ranges::count(board.Boxes(), true, &OrbBox::IsOpened),
            roll.LegendaryOpen ? 0 : std::ssize(before) - closed + 1);
    }
    EXPECT_GT(wins, 50);
}

/// An update may hang the golden lantern where another one was opened. Nobody could win then.
TEST(OrbBoard, BeginsAnewWhereTheGoldenLanternIsOpen)
{
    Orbs game;
    OpenedPlacesData data;
    game.Board(data);
    data.Open(2);
    for (const bool isGold : {false, true}) {
        if (isGold)
            std::swap(game.Settings.m_OrbBoxSettings[0], game.Settings.m_OrbBoxSettings[2]);
        EXPECT_EQ(std::ranges::count(game.Board(data).Boxes(), true, &OrbBox::IsOpened), isGold ? 0 : 1);
    }
}

TEST(CardsBoard, EndsWithTheBestCardOrTheLastMove)
{
    const Cards game;
    OpenedPlacesData data;
    CardsBoard board = game.Board(data);
    EXPECT_EQ(Cards::Turn(board, ECardType::Reward, Common).Ends, CardsBoard::Game::GoesOn);
    EXPECT_EQ(Cards::Turn(board, ECardType::Reward, Common).Ends, CardsBoard::Game::GoesOn);
    EXPECT_EQ(Cards::Turn(board, ECardType::Map).Ends, CardsBoard::Game::GoesOn);
    EXPECT_EQ(CardsBoard::GetMovesUsed(board.Cards()), 2) << "the map is free";
    EXPECT_TRUE(CardsBoard::IsMapFound(board.Cards()));
    EXPECT_EQ(Cards::Turn(board, ECardType::Reward, Common).Ends, CardsBoard::Game::Lost);
    EXPECT_EQ(CardsBoard::GetMovesUsed(board.Cards()), 0);
    EXPECT_EQ(data.GetChestBarProgress(), 0);
    EXPECT_EQ(Cards::Turn(board, ECardType::Reward, Best).Ends, CardsBoard::Game::Won);
    EXPECT_EQ(data.GetChestBarProgress(), 1);
}

TEST(DiceBoard, WalksAroundAndMultipliesByTheBet)
{
    const Dice game;
    MiniGameDiceData data;
    DiceBoard board = game.Board(data);
    board.ChangeBet(); // 2
    eng::Generator random(6);
    int tile = -1;
    for (int i = 0; i < 100; ++i) {
        const DiceBoard::Throw thrown = board.ThrowDice(random);
        tile = (tile + thrown.Dice.x + thrown.Dice.y) % 7;
        EXPECT_EQ(thrown.To, tile);
        const int expected[] = {40, 0, 4, 0, 10, 0, 40};
        EXPECT_EQ(thrown.Rewards.empty() ? 0 : thrown.Rewards[0].Count, expected[tile]);
        if (!board.GetBonus())
            continue;
        EXPECT_EQ(expected[tile], 0);
        const bool isSlot = tile == 3;
        const std::vector<InventoryItemCreateData> prizes = board.GetBonusTiles();
        const DiceBoard::BonusSpin spin = board.SpinBonus(random);
        EXPECT_EQ(spin.Reward.Count, prizes[spin.Tile].Count * (isSlot ? 3 : 1));
        EXPECT_EQ(board.GetBonus(), nullptr) << "it's played once";
    }
}

TEST(DiceBoard, LowersTheBetToWhatCanBePaid)
{
    struct Case {
        const char* Why;
        int Bet, Tickets, Lowered;
    };
    const Case cases[] = {
        {"enough", 5, 7, 5},
        {"exactly enough", 5, 5, 5},
        {"the highest that they pay", 10, 4, 3},
        {"nothing left: the lowest", 2, 0, 1},
        {"one that isn't offered any more", 4, 2, 2},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.Why);
        const Dice game;
        MiniGameDiceData data;
        data.m_Numbers.Bet = c.Bet;
        DiceBoard board = game.Board(data);
        EXPECT_EQ(board.LowerBet(c.Tickets), c.Lowered != c.Bet);
        EXPECT_EQ(board.GetBet(), c.Lowered);
    }
}

} // namespace
} // namespace Corvane
