/*
 * Plays the game's minigames at random in a headless game and reports what a ticket brings,
 * measured in gems. PriceTags works out the worth of items from the shop's products first, and
 * values chests and roll tables by opening them many times. For each event, Begin makes a Visit
 * with a new board, and DescribeGame spends the visit's tickets move by move, adds up the worth of
 * the rewards and of the chests reached, and writes one row of the table. All events share one
 * PriceTags, so a worth once found is kept, and items without a price can be named at the end.
 */
#include "designer/GamesBalance.h"

#include "abilities/loot/ChestService.h"
#include "abilities/loot/ChestSetting.h"
#include "abilities/loot/RollTableService.h"
#include "designer/GameData.h"
#include "designer/HeadlessGame.h"
#include "designer/SettingsCheck.h"
#include "minigames/cards/CardsBoard.h"
#include "minigames/dice/DiceBoard.h"
#include "minigames/orbs/OrbBoard.h"
#include "minigames/wheel/WheelBoard.h"
#include "settings/SettingsManager.h"
#include "shop/ShopProductSettings.h"

#include <cstdio>
#include <map>
#include <unordered_map>

namespace Corvane {

namespace {

/// What things are worth in gems: their lowest price in the shop. Chests without one are worth what is in
/// them.
class PriceTags {
public:
    // Gems are worth 1 and every other price builds on that. Read passes over a product while part
    // of its price is still unknown, which is why the products are gone through again: coins sold
    // for gems can get their worth in the first pass, and things sold for coins in the next.
    explicit PriceTags(const HeadlessGame& game)
        : m_Game(game)
    {
        m_Worth[Named<ItemSettingsID>("Items/Currencies/Gems")] = 1;
        for (int pass = 0; pass < 3; ++pass) // some prices are in coins, which cost gems
            for (const SettingObject* settings : AllSettings(SettingsManager::LoadSetting()))
                if (const auto* product = dynamic_cast<const ShopProductSettings*>(settings))
                    Read(*product);
    }

    // Looks the item up, or else takes the average of 2000 openings if it is a chest. Rewards can
    // be chests themselves, so this may call itself through the list overload. An item that is
    // neither priced nor a chest is stored with 0, which is how Unpriced finds it later.
    double Of(const ItemSettingsID& item)
    {
        if (const auto known = m_Worth.find(item); known != m_Worth.end())
            return known->second;
        const auto* chest = dynamic_cast<const ChestSetting*>(item.GetSettings());
        double worth = 0;
        if (chest)
            for (int i = 0; i < 2000; ++i)
                worth += Of(m_Game.Service<ChestService>().GetRewards(*chest, ChestService::Nested::Open))
                    / 2000;
        return m_Worth[item] = worth;
    }
    double Of(const ItemList& items)
    {
        double worth = 0;
        // An empty id adds nothing and never gets into m_Worth, so Unpriced doesn't list it.
        for (const InventoryItemCreateData& item : items)
            worth += item.Sid.IsEmpty() ? 0 : Of(item.Sid) * item.Count;
        return worth;
    }
    double Of(const RollTableSettingId& table)
    {
        // One call both finds and inserts: the loop rolls only for a table that is new, and a
        // known one returns its stored average at once. The entry stays valid meanwhile, since
        // pricing the rolled items changes m_Worth but not m_Tables.
        const auto [known, isNew] = m_Tables.try_emplace(table, 0);
        for (int i = 0; i < 5000 && isNew; ++i)
            known->second += Of(m_Game.Service<RollTableService>().GetItems(table)) / 5000;
        return known->second;
    }
    // Knows only what Of has met so far, so it has to be asked after the games were played.
    std::string Unpriced() const
    {
        std::string names;
        for (const auto& [item, worth] : m_Worth)
            if (worth <= 0)
                names += " " + item.ToString();
        return names;
    }

private:
    // Learns from products that give one kind of thing for inventory items. With several rewards
    // nobody could say which part of the price belongs to which, so those are skipped, as are
    // products paid for in another way.
    void Read(const ShopProductSettings& product)
    {
        const ItemList rewards = product.GetRewards();
        const ShopProductPriceTier* tier = product.GetPriceTier(0);
        if (rewards.size() != 1 || !tier || tier->PriceType() != PriceType::InventoryItem)
            return;
        // Here the reward has a worth and the single thing paid has none, so the sum runs
        // backwards: if 2 of a thing buy 10 gems, one of it is worth 1 * 10 / 2 = 5.
        if (const auto given = m_Worth.find(rewards[0].Sid); given != m_Worth.end()
            && tier->PriceItems.size() == 1 && !m_Worth.contains(tier->PriceItems[0].Sid)) {
            // The right side is evaluated before the left one inserts, so `given` is still valid
            // there even if the insertion rehashes the map.
            m_Worth[tier->PriceItems[0].Sid] // only to be swapped for other things
                = given->second * rewards[0].Count / tier->PriceItems[0].Count;
            return;
        }
        double price = 0;
        for (const InventoryItemCreateData& part : tier->PriceItems) {
            const auto known = m_Worth.find(part.Sid);
            if (known == m_Worth.end())
                return;
            price += known->second * part.Count;
        }
        // The lowest price for one piece wins: 3 pieces for 300 gems make 100 each, and a later
        // product that sells one for 80 lowers the worth to 80.
        price /= rewards[0].Count;
        const auto [known, isNew] = m_Worth.try_emplace(rewards[0].Sid, price);
        known->second = std::min(known->second, price);
    }

    const HeadlessGame& m_Game;
    std::unordered_map<ItemSettingsID, double> m_Worth;
    std::unordered_map<RollTableSettingId, double> m_Tables;
};

// What one paid action brought. Worth is in gems; Price and WonTickets are in tickets and change
// how many are left. EndsRound only counts rounds, it doesn't end the visit.
struct Move {
    double Worth = 0;
    int Price = 1, WonTickets = 0;
    bool EndsRound = false;
};

/// One run of an event, from the first ticket to the last.
struct Visit {
    virtual ~Visit() = default;
    virtual Move Play(eng::Generator& random, PriceTags& tags) = 0;
    virtual int Progress() const = 0;
};

const std::vector<HeroCard>& Heroes()
{
    static std::vector<HeroCard> heroes;
    if (heroes.empty())
        for (const char* name : {"Archer", "Mage", "Priest", "Lumberjack"})
            heroes.push_back({Named<ItemSettingsID>(std::string("Items/Units/") + name), true});
    return heroes;
}

// Holds the data and the board of one visit. TheData stands before TheBoard because the board is
// built on a reference to it and must be destroyed first. The settings are only referred to, so
// they have to outlive the visit.
template <class Settings, class Data, class Board> struct VisitOf : Visit {
    explicit VisitOf(const Settings& settings)
        : TheSettings(settings)
    {
        // Boards that can be made from settings and data alone get just these; the others get the
        // heroes, too. The choice falls at compile time, so a new board needs one of the two
        // constructors.
        if constexpr (std::is_constructible_v<Board, const Settings&, Data&>)
            TheBoard.emplace(settings, TheData);
        else
            TheBoard.emplace(settings, TheData, Heroes());
    }
    int Progress() const override { return TheData.GetChestBarProgress(); }

    const Settings& TheSettings;
    Data TheData;
    std::optional<Board> TheBoard;
};

struct WheelVisit final : VisitOf<MiniGameWheelSettings, MiniGameWheelData, WheelBoard> {
    using VisitOf::VisitOf;
    Move Play(eng::Generator& random, PriceTags& tags) override
    {
        const WheelBoard::Landing landing = TheBoard->Spin(random);
        return {tags.Of(landing.Rewards), 1, 0, landing.EndsRound != WheelBoard::Round::GoesOn};
    }
};
struct OrbVisit final : VisitOf<MiniGameOrbSettings, OpenedPlacesData, OrbBoard> {
    using VisitOf::VisitOf;
    Move Play(eng::Generator& random, PriceTags& tags) override
    {
        const OrbBoard::Roll roll = TheBoard->DoRoll(random);
        return {tags.Of(ItemList{roll.Reward}), 1, 0, roll.LegendaryOpen};
    }
};
/// Turns any card, but the right one once the map is found.
struct CardsVisit final : VisitOf<MiniGameCardsSettings, OpenedPlacesData, CardsBoard> {
    using VisitOf::VisitOf;
    Move Play(eng::Generator& random, PriceTags& tags) override
    {
        // Draws again until a card fits: any unturned one before the map is found, afterwards only
        // an unturned winning one. The loop ends only if there is such a card on the board.
        const auto& cards = TheBoard->Cards();
        size_t card;
        do
            card = random.range(size_t{0}, cards.size());
        while (cards[card].IsTurned || (CardsBoard::IsMapFound(cards) && !TheBoard->IsWinning(cards[card])));
        const CardsBoard::Flip flip = TheBoard->FlipCard(card);
        return {tags.Of(ItemList{flip.Card.Reward}), 1, 0, flip.Ends != CardsBoard::Game::GoesOn};
    }
};
/// Always bets one. A throw with what follows from it is a round.
struct DiceVisit final : VisitOf<MiniGameDiceSettings, MiniGameDiceData, DiceBoard> {
    using VisitOf::VisitOf;
    int Points = 0;

    // Points come from the score currency among the rewards, so they replace the progress that the
    // other visits read from their data.
    int Progress() const override { return Points; }
    Move Play(eng::Generator& random, PriceTags& tags) override
    {
        const DiceBoard::Throw thrown = TheBoard->ThrowDice(random);
        Move move{thrown.Gift.IsEmpty() ? 0 : tags.Of(thrown.Gift), 1, 0, true};
        // Sorts the rewards three ways: dice go back into the visit as tickets, score counts
        // towards the chests, and only the rest is worth gems. Pricing dice as well would count
        // them twice, since they are already played on.
        for (const InventoryItemCreateData& reward : thrown.Rewards)
            if (reward.Sid == TheSettings.m_CurrencySettingId)
                move.WonTickets += reward.Count;
            else if (reward.Sid == TheSettings.m_ScoreCurrencySettingId)
                Points += reward.Count;
            else
                move.Worth += tags.Of(ItemList{reward});
        // A bonus is spun within the same move and costs no further die, so its reward belongs to
        // this throw.
        if (TheBoard->GetBonus())
            move.Worth += tags.Of(ItemList{TheBoard->SpinBonus(random).Reward});
        return move;
    }
};

// Tries the kinds in turn. The last cast is to a reference, so settings of any other kind throw
// std::bad_cast instead of yielding a null visit.
std::unique_ptr<Visit> Begin(const MiniGameBaseSettings& game)
{
    if (const auto* wheel = dynamic_cast<const MiniGameWheelSettings*>(&game))
        return std::make_unique<WheelVisit>(*wheel);
    if (const auto* orbs = dynamic_cast<const MiniGameOrbSettings*>(&game))
        return std::make_unique<OrbVisit>(*orbs);
    if (const auto* cards = dynamic_cast<const MiniGameCardsSettings*>(&game))
        return std::make_unique<CardsVisit>(*cards);
    return std::make_unique<DiceVisit>(dynamic_cast<const MiniGameDiceSettings&>(game));
}

constexpr int TicketsOfAVisit = 50; // about what quests and gifts bring in three days

// Plays whole visits until enough rounds have ended, so the last visit can go beyond `rounds`.
// That number must be above zero, since the figures at the end need at least one visit.
std::string DescribeGame(const MiniGameBaseSettings& game, int rounds, PriceTags& tags)
{
    // Both generators start from the same seed for each event, so the draws of one event don't
    // depend on how many the event before it took.
    eng::Generator random(1);
    eng::sharedRandom().seed(1);
    const int tickets = TicketsOfAVisit * (dynamic_cast<const MiniGameDiceSettings*>(&game) ? 3 : 1);
    std::vector<double> visits; // what a ticket was worth in each
    int64_t played = 0, progress = 0, paid = 0;
    double sum = 0, chests = 0;
    while (played < rounds) {
        const std::unique_ptr<Visit> visit = Begin(game);
        double worth = 0;
        // Won tickets are played on in the same visit: with 150 dice, a throw that wins 2 leaves
        // 150 + 2 - 1 = 151. The loop ends because tickets run out, so a game has to give back
        // fewer than it takes on average.
        for (int left = tickets; left > 0;) {
            const Move move = visit->Play(random, tags);
            left += move.WonTickets - move.Price;
            paid += move.Price;
            worth += move.Worth;
            played += move.EndsRound;
        }
        sum += worth;
        // Chests are paid out once, by the progress at the end of the visit. Those that need the
        // pass are left out, so the figures are for players without it.
        for (size_t i = 0; i < game.m_WinCountRewards.size(); ++i) {
            const bool needsPass = std::ranges::count(game.m_VipRewards, static_cast<int>(i)) > 0;
            if (needsPass || !game.Chests().IsReached(i, visit->Progress()))
                continue;
            worth += tags.Of(game.m_WinCountRewards[i].Rewards);
            chests += tags.Of(game.m_WinCountRewards[i].Rewards);
        }
        progress += visit->Progress();
        visits.push_back(worth / tickets);
    }
    // Sorted from worst to best, so the front is the worst visit and the entry at a tenth of the
    // size is the unlucky one: of 200 visits, index 20, with 20 others before it.
    std::ranges::sort(visits);
    const auto count = static_cast<double>(visits.size());
    char line[200];
    // Sums are divided by visits and then by the tickets a visit starts with, not by those won on
    // the way: 6000 gems in 10 visits of 50 tickets make 12 a ticket. The last column does count
    // won tickets, as it divides all that were paid by the rounds that ended.
    std::snprintf(line, sizeof line, "%-16s %8.1f %8.1f %8.1f %8.1f %8.1f %8.1f %8.2f\n",
        game.GetName().c_str(), (sum + chests) / count / tickets, visits[visits.size() / 10], visits.front(),
        sum / count / tickets, chests / count / tickets, static_cast<double>(progress) / count,
        static_cast<double>(paid) / static_cast<double>(played));
    return line;
}

} // namespace

std::string DescribeGames(int rounds)
{
    HeadlessGame game({});
    game.WaitForFirstScenery();
    // Made only once the first scenery is up, as it goes through the loaded settings and later
    // asks the game's services for rewards.
    PriceTags tags(game);
    std::string text
        = "What a ticket is worth, in gems. Each visit has 50 tickets; at the Dice Feast 150 dice.\n"
          "                  average   unlucky    worst  of it in   in the   wins or   tickets\n"
          "                           (1 of 10)           the game   chests    points   a round\n";
    const auto& events = *game.Context().Settings().Require<EventeryEventSettingCollection>();
    for (size_t i = 0; i < events.GetChildCount(); ++i)
        if (const auto* settings = dynamic_cast<const MiniGameBaseSettings*>(&events[i]))
            text += DescribeGame(*settings, rounds, tags);
    // Comes after all rows, because items are noted as unpriced only when a game gives them.
    if (const std::string unpriced = tags.Unpriced(); !unpriced.empty())
        text += "Not counted, since they have no price:" + unpriced + "\n";
    return text;
}

} // namespace Corvane
