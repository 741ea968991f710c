#include "designer/Resident.h"

#include "battle/run/MatchMakingService.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StoryActs.h"
#include "castle/raid/RaidService.h"
#include "designer/GameData.h"
#include "events/arena/ArenaEventBehaviour.h"
#include "events/dungeon/DungeonEventBehaviour.h"
#include "events/empire/EmpireEventBehaviour.h"
#include "events/eventery/EventeryService.h"
#include "events/leagues/LeaguesService.h"
#include "inventory/IInventoryController.h"
#include "inventory/ItemSettingsCollection.h"
#include "quests/UserLevelService.h"
#include "settings/SettingsManager.h"
#include "shop/IPurchaseService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

namespace {

constexpr int Visits[] = {8, 13, 20}; // o'clock
constexpr int VisitSeconds = 15 * 60; // of battle
constexpr int Patience = 2; // defeats in a visit, then something else is played
constexpr float LastThird = 2 / 3.f; // of a battle begins there

const ItemSettingsCollection& Items()
{
    return *SettingsManager::Get<ItemSettingsCollection>();
}

std::vector<EventeryEventSettingId> OpenEvents(const EventeryService& events)
{
    std::vector<EventeryEventSettingId> open;
    for (const auto& id : SettingsManager::Get<EventeryEventSettingCollection>()->GetAllSettingIds())
        if (events.GetBehaviour(id))
            open.push_back(id);
    return open;
}

} // namespace

Resident::Resident(Hand hand, uint32_t seed, const HeadlessGame::Phone& phone)
    : m_Player(hand, seed, phone)
    , m_Start(m_Player.Service<ITimeService>().Now().date())
{
    m_Day.Hand = hand;
    m_Player.Service<IInventoryController>().RegisterAnyItemChange({this, &Resident::OnItemChanged});
}

Resident::~Resident()
{
    m_Player.Service<IInventoryController>().UnRegisterAnyItemChange({this, &Resident::OnItemChanged});
}

Day Resident::Live(int number)
{
    const Hand hand = m_Day.Hand;
    const Day before = m_Day;
    m_Day = {};
    m_Day.Hand = hand;
    m_Day.Number = number;
    for (const int hour : Visits) {
        m_Player.Service<ITimeService>().SetServerTimeUtc(
            m_Start + eng::TimeSpan::ofDays(number) + eng::TimeSpan::ofHours(hour));
        m_SecondsLeft = VisitSeconds;
        m_Player.Rest();
        Shop();
        PlayCampaign();
        if (IsThere())
            break;
        PlayEvents();
        Shop();
        Raid();
        m_Player.Rest(); // then energy begins to come back
    }
    m_Day.Stages = Won(StageDifficulty::Common);
    m_Day.HardStages = Won(StageDifficulty::Epic);
    m_Day.Level = m_Player.Service<UserLevelService>().GetLevel();
    m_Day.Trophies = m_Player.Service<LeaguesService>().GetScore();
    m_Day.Power = m_Player.Power();
    m_Day.Damage = m_Player.Service<IUpgradeAdvisor>().GetWeaponDamage();
    for (size_t i = 0; i < GoodsCount; ++i) {
        const auto item = Named<ItemSettingsID>(std::string("Items/") + Goods[i]);
        m_Day.Has[i] = Has(item);
        m_Day.IsIdle[i] = m_Day.Has[i] > before.Has[i] && !m_Spent.contains(item);
    }
    m_Spent.clear();
    return m_Day;
}

int Resident::LiveUntil(int stages)
{
    constexpr int Longest = 60; // days
    m_LastStage = stages;
    int days = 0;
    while (!IsThere()) {
        if (days == Longest)
            throw eng::Error(eng::ErrorKind::InvalidState,
                "others haven't won " + std::to_string(stages) + " stages after " + std::to_string(Longest)
                    + " days");
        Live(++days);
    }
    m_Player.Rest(); // what the last victory opens begins
    return days;
}

void Resident::OnItemChanged(const ItemPointer& item, ItemChangeStatus, int change)
{
    if (change < 0)
        m_Spent.insert(item->GetSettingsID());
}

/// For the energy that is left.
void Resident::Raid()
{
    const bool isOffered = !m_Player.Service<RaidService>().GetRaidStage().IsEmpty();
    while (isOffered && m_Player.Buy("Shop/Products/Raid")) { }
}

/// Free gifts, the best chest that gems can buy, then coins: a price that is too high leads to them.
void Resident::Shop()
{
    for (const char* gift : {"Shop/Goods/Daily Gift", "Shop/Goods/Wooden Chest"})
        if (const auto* price
            = m_Player.Service<IPurchaseService>().GetPriceInfo(Named<ShopProductSettingsId>(gift));
            price && price->PriceType() == PriceType::Free)
            m_Player.Buy(gift);
    while (m_Player.Buy("Shop/Goods/Royal Chest")) { }
    m_Day.Upgrades += m_Player.FollowAdvice();
    while (SavesForAdvice() && m_Player.Buy("Shop/Goods/Sack of Coins"))
        m_Day.Upgrades += m_Player.FollowAdvice();
}

bool Resident::SavesForAdvice() const
{
    const auto advice = m_Player.Service<IUpgradeAdvisor>().GetAdvice();
    return advice && !advice->CanPay;
}

int64_t Resident::Has(const ItemSettingsID& item) const
{
    return m_Player.Service<IInventoryController>().GetItemsCountByID(item);
}

int Resident::Won(StageDifficulty difficulty) const
{
    return static_cast<int>(std::ranges::count_if(
        Stages(), [&](const StageSettingId& stage) { return Castles().IsStageCleared(stage, difficulty); }));
}

/// Answers whether it was won; none: the player can't pay for it, or has to go.
std::optional<bool> Resident::Fight(const MatchRequest& request)
{
    if (m_SecondsLeft <= 0
        || !m_Player.Service<IInventoryController>().Consume(request.Price, request.PriceSource))
        return {};
    const Traveller::Battle battle = m_Player.Fight(request);
    m_Day.Seconds += battle.Seconds;
    m_SecondsLeft -= battle.Seconds;
    m_Last = battle;
    m_Day.Upgrades += m_Player.FollowAdvice(battle.Win || battle.BroughtWeapon);
    return battle.Win;
}

void Resident::Count(bool win, int Day::* battles, int Day::* wins)
{
    ++(m_Day.*battles);
    m_Day.*wins += win;
    m_Day.LateDefeats += !win && m_Last.Waves > LastThird;
    m_Day.NearDefeats += !win && m_Last.Enemies >= LastThird;
}

Resident::Target Resident::NextStage() const
{
    if (IsThere())
        return {};
    const auto last = static_cast<int>(Stages().size());
    const auto difficulty
        = Won(StageDifficulty::Common) < last ? StageDifficulty::Common : StageDifficulty::Epic;
    if (Won(difficulty) == last)
        return {};
    const StageSettingId& next = Stages()[static_cast<size_t>(Won(difficulty))];
    const auto& acts = m_Player.Service<StoryActs>();
    if (Castles().IsStageUnlocked(next, difficulty)
        && acts.IsStoryActUnlocked(acts.GetActFromStage(next, difficulty)))
        return {next, difficulty};
    const auto hasStars = std::ranges::find_if(Stages(), [&](const StageSettingId& stage) {
        return !Castles().IsStageCompleted(stage, StageDifficulty::Common);
    });
    return hasStars == Stages().end() ? Target() : Target{*hasStars, StageDifficulty::Common};
}

void Resident::PlayCampaign()
{
    for (int defeats = 0; defeats < Patience;) {
        const Target target = NextStage();
        const StageSettingId& stage = target.Stage;
        if (stage.IsEmpty())
            return;
        Castles().SetDifficulty(target.Difficulty);
        const bool isWon = Castles().IsStageCleared(stage, target.Difficulty);
        const std::optional<bool> win = Fight({.Castle = Castles().GetMainCastleId(),
            .Stage = stage,
            .Price = {{Items().EnergyID, stage->EnergyCost}}});
        if (!win)
            return;
        m_Player.OpenChestsOf(stage);
        Count(*win, &Day::Campaign, &Day::CampaignWins);
        if (!isWon)
            CountTry(target, *win);
        defeats = *win ? 0 : defeats + 1;
    }
}

void Resident::CountTry(const Target& target, bool win)
{
    const auto difficulty = static_cast<size_t>(target.Difficulty);
    const auto stage = static_cast<size_t>(std::ranges::find(Stages(), target.Stage) - Stages().begin());
    if (stage >= StagesCount)
        return;
    CareerBattle battle{};
    battle.IsHard = target.Difficulty == StageDifficulty::Epic;
    battle.Stage = static_cast<int>(stage) + 1;
    battle.Try = m_Campaign.empty() || m_Campaign.back().Win ? 1 : m_Campaign.back().Try + 1;
    battle.Win = win;
    battle.Favoured = m_Player.Favoured();
    battle.Damage = m_Last.Damage;
    m_Campaign.push_back(battle);
    StageTries& tries = m_Day.Tries[difficulty][stage];
    ++tries.Battles;
    tries.Wins += win;
    if (stage == m_StagesTried[difficulty]) {
        ++m_StagesTried[difficulty];
        tries.FirstTries = 1;
        tries.FirstWins = win;
        tries.Wall = m_Last.Wall;
    }
}

void Resident::PlayEvents()
{
    auto& events = m_Player.Service<EventeryService>();
    for (const EventeryEventSettingId& id : OpenEvents(events)) {
        if (auto* arena = events.GetBehaviour<ArenaEventBehaviour>(id))
            PlayArena(*arena);
        else if (auto* dungeon = events.GetBehaviour<DungeonEventBehaviour>(id))
            PlayDungeon(*dungeon);
        else if (auto* place = events.GetBehaviour<EmpireEventBehaviour>(id))
            PlayEmpire(*place);
    }
}
void Resident::PlayArena(ArenaEventBehaviour& arena)
{
    while (const std::optional<bool> win = Fight(arena.GetRequest()))
        Count(*win, &Day::Arena, &Day::ArenaWins);
}

void Resident::PlayDungeon(DungeonEventBehaviour& dungeon)
{
    while (dungeon.CanPlayCondition()) {
        const int before = dungeon.GetFloorNumber();
        const std::optional<bool> win = Fight(dungeon.GetRequest());
        if (!win)
            return;
        ++m_Day.Dungeons;
        m_Day.DungeonFloors += std::max(dungeon.GetFloorNumber() + (*win ? 0 : 1) - before, 0);
    }
}

void Resident::PlayEmpire(EmpireEventBehaviour& place)
{
    for (int defeats = 0; defeats < Patience && !place.IsEventFinished();) {
        const std::optional<bool> win = Fight(place.GetRequest());
        if (!win)
            return;
        Count(*win, &Day::Empire, &Day::EmpireWins);
        defeats += !*win;
    }
}

} // namespace Corvane
