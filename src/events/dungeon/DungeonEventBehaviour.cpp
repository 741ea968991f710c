/*
 * Runs a dungeon event: its tickets, its floors and the pay for a run. OnPlayClick() hands a
 * request with this object as host to the match-making, which calls back through IRunHost:
 * Prepare() opens the run, GoOn() moves it to the next floor, Finish() reports and pays. Progress
 * lives in the saved Data(), while m_Floor holds the floor being fought, counted from 0.
 * ClaimRewards() closes the run, so whatever depends on the run must be read before it;
 * SettleRun() deals with runs that never reached Finish().
 */
#include "events/dungeon/DungeonEventBehaviour.h"

#include "abilities/loot/RollTableService.h"
#include "abilities/loot/TakeShare.h"
#include "ads/IAnalyticGameService.h"
#include "battle/BattleMessages.h"
#include "battle/run/GameFinishData.h"
#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "battle/run/UnfinishedRun.h"
#include "cards/IGameAttributeProviderService.h"
#include "castle/BattleOutfit.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "events/dungeon/DungeonFinishData.h"
#include "inventory/IInventoryController.h"
#include "offers/IDungeonAttemptsSetting.h"
#include "offers/IVipSystemService.h"
#include "quests/Deeds.h"

#include <numeric>

namespace Corvane {

// --- the season

void DungeonEventBehaviour::OnStart(Run run)
{
    Messages::Subscribe(BattleMessages::ENEMY_KILLED, {this, &DungeonEventBehaviour::OnEnemyKilled});
    // Comes before BeginSeason(), so that a run left open is paid from its own data before a new
    // season changes it.
    SettleRun();
    if (run == Run::New)
        Data().BeginSeason();
    UpdatePower();
    RefillTickets();
}

/// By design it stays the same while the dungeon is open, whatever the player gains meanwhile.
void DungeonEventBehaviour::UpdatePower()
{
    const DungeonPowerCalculator& calculator = Setting().m_DungeonPowerCalculator;
    // Power saved under this version is kept. A new m_Version in the settings makes it be worked
    // out again.
    if (Data().HasPower(calculator.m_Version))
        return;
    auto& player = Service<IGameAttributeProviderService>();
    // The result stays fixed from here on, so the attributes are rebuilt before the power is read
    // from them.
    player.RebuildAttributeProviders();
    Data().SetPower(calculator.m_Version, calculator.CalculateDungeonPower(player.GetPlayerCharacterPower()));
    eng::logInfo("[CalculateDungeonPower] Power: " + std::to_string(Data().GetPower()));
    Save();
}

// --- the way up

int DungeonEventBehaviour::GetFirstFloorNumber() const
{
    // The saved floor counts from 0: a run that began at index 6 began on floor 7. Outside a run
    // this tells where the next one would begin.
    return Data().IsInRun()                     ? Data().GetFirstFloor() + 1
        : Setting().m_AlwaysStartFromFirstFloor ? 1
                                                : GetFloorNumber();
}

void DungeonEventBehaviour::GoToFloor(int number)
{
    if (Data().IsInRun() || number < 1)
        throw eng::Error(eng::ErrorKind::InvalidState, "not during a run, and floors begin with 1");
    Data().GoToFloor(number - 1);
    Save();
    // The floor below the target is reported as won: a jump to 5 tells of floor 4, a jump to 1 of
    // nothing.
    if (GetFloorNumber() > 1)
        TellVictory(GetFloorNumber() - 1);
    Changed.tell();
}

bool DungeonEventBehaviour::HasBoss(int floorNumber) const
{
    // Floors are counted from the start of the run, not of the dungeon. With m_BossSpawnOnFloor 3
    // and a run from floor 7, 9 - 7 >= 2 gives floor 9 a boss, and each later one too.
    return !Setting().m_BossList.empty()
        && floorNumber - GetFirstFloorNumber() >= Setting().m_BossSpawnOnFloor - 1;
}

std::string DungeonEventBehaviour::GetFact() const
{
    return LocalizedTermId("DUNGEON_FLOOR").GetTranslationFormatted(GetFloorNumber());
}

EventNews DungeonEventBehaviour::GetNews() const
{
    const bool isFresh = GetTicketCount() >= GetTicketsADay() && CanPlay();
    return isFresh ? EventNews::Waiting : EventNews::None;
}

// --- tickets

int DungeonEventBehaviour::GetTicketCount() const
{
    return Service<IInventoryController>().GetItemsCountByID(Setting().Ticket.Sid);
}

int DungeonEventBehaviour::GetTicketsADay() const
{
    const auto* vip = Service<IVipSystemService>().GetEffect<IDungeonAttemptsSetting>();
    return Setting().m_BaseTicketCurrencyAmount + (vip ? vip->GetAdditionalAttends() : 0);
}

eng::DateTime DungeonEventBehaviour::GetResetTimeLocal() const
{
    // The reset is kept on the event's clock. The difference between the two clocks moves it to
    // the player's: if his is two hours ahead, 00:00 becomes 02:00.
    return Data().GetNextReset() + (Service<ITimeService>().Now() - Now());
}

bool DungeonEventBehaviour::CanPlay() const
{
    return CanPlayCondition() && Service<IInventoryController>().HasEnoughItems(Setting().GetPrice());
}

bool DungeonEventBehaviour::RefillTickets()
{
    // Kept from before Refill(), which may move the reset without giving tickets. That too must be
    // saved, and counts as a change for the caller.
    const eng::DateTime reset = Data().GetNextReset();
    const int count = Data().Refill(Now(), GetTicketCount(), GetTicketsADay());
    if (count > 0)
        Service<IInventoryController>().ClaimReward(
            {{Setting().Ticket.Sid, count}}, Setting().m_InventorySource);
    const bool hasChanged = count > 0 || Data().GetNextReset() != reset;
    if (hasChanged)
        Save();
    return hasChanged;
}

// --- a run

MatchRequest DungeonEventBehaviour::GetRequest()
{
    MatchRequest request;
    request.Castle = Setting().LocationId;
    // GetStage() counts from 0, the floor number from 1.
    request.Stage = Setting().GetStage(GetFirstFloorNumber() - 1);
    request.BackToScenery = Setting().m_EventScenery;
    request.Event = EventId();
    request.Host = this;
    request.Price = Setting().GetPrice();
    request.PriceSource = Setting().m_InventorySource;
    return request;
}

eng::Task<> DungeonEventBehaviour::OnPlayClick()
{
    // Taken before the wait, because this object may be gone when it ends. No member may be
    // touched after it until the token was checked.
    const eng::CancelToken life = eng::life(lifeMark());
    if (!CanPlayCondition())
        co_return;
    co_await Service<MatchMakingService>().PlayInstant(GetRequest());
    if (!life.isCancelled())
        SettleRun();
}

/// What becomes of one that never had an end: it didn't come about, or the game was closed. Who closed it in
/// a battle that was nearly lost has lost it.
void DungeonEventBehaviour::SettleRun()
{
    if (!Data().IsInRun())
        return;
    // Counts as lost with a completion of 0: floors already won are paid in full, the broken one
    // adds nothing.
    if (Data().GetWonFloors() > 0)
        m_LateReward = ClaimRewards(false, 0);
    // ClaimRewards() has closed a run that it paid; this closes one without a won floor.
    Data().EndRun();
    if (Service<UnfinishedRun>().WasNearlyLost())
        Data().LoseFloor();
    Save();
}

void DungeonEventBehaviour::Prepare(MatchData& match)
{
    // The first floor must be asked for before the run is open, as the answer then comes from the
    // settings and progress. m_Floor is read back afterwards, so that it agrees with the data.
    Data().BeginRun(GetFirstFloorNumber() - 1);
    m_Floor = Data().GetFloorIndex();
    match.StageId = Setting().GetStage(m_Floor);
}

BasicAttributeProviderSetting DungeonEventBehaviour::GetEnemyAttributes(const MatchData& match) const
{
    // Starts from the floor and the power fixed for the dungeon. The rest only raises these
    // values, to at least those of a campaign stage some way behind the player's last cleared one.
    BasicAttributeProviderSetting attributes = match.LocationId->CommonGlobalAttributes.GetAttributes(
        m_Floor, static_cast<double>(Data().GetPower()));

    const auto* floor = dynamic_cast<const StageSecondDungeonSetting*>(&*match.StageId);
    const auto& campaign = Service<CastleService>();
    const CastleSettingId& castle = campaign.GetMainCastleId();
    const int won = campaign.GetStageIndex(castle, campaign.GetLastClearedMainCastleStageId());
    const int offset = floor ? floor->m_FloorOffset : StageSecondDungeonSetting::UsualFloorOffset;
    // With 20 as the index won and an offset of 5, stage 15 sets the least values; with 3 it is
    // stage 0, not -2.
    const StageSettingId* stage
        = castle->GetStage(std::max(won - offset, 0), CastleSetting::AtEnd::StayAtLast);
    if (!stage)
        return attributes;
    const BasicAttributeProviderSetting least = campaign.CalculateAttributes(*stage, StageDifficulty::Common);
    for (ItemAttribute& attribute : attributes.Attributes) {
        const auto known = std::ranges::find(least.Attributes, attribute.Sid, &ItemAttribute::Sid);
        // What the stage doesn't know stays as it is, and attributes that only the stage has
        // aren't added.
        if (known == least.Attributes.end())
            continue;
        // Say the dungeon gives 100 and the stage 80 with a multiplier of 1.5: that makes 120, and
        // 120 is used. Other kinds of stage settings have no multiplier, so 1 is taken.
        const double ofStage = known->V * (floor ? floor->GetMultiplierForAttribute(attribute.Sid) : 1);
        eng::logInfo(eng::format("[GetStageAttributes] {0}: used {1} | dungeon={2} stage={3}",
            attribute.Sid.ToString(), ofStage > attribute.V ? "stage" : "dungeon", attribute.V, ofStage));
        attribute.V = std::max(attribute.V, ofStage);
    }
    return attributes;
}

/// A choice before each floor.
RollSession DungeonEventBehaviour::GetCards(const MatchData&) const
{
    RollSession session;
    session.Steps.resize(static_cast<size_t>(Setting().m_SessionFloors));
    // Steps bear the floors' own indices: 3 floors from index 6 give 6, 7 and 8. GetStep reads
    // m_Floor at each call, so it follows GoOn(), but needs this object alive.
    std::iota(session.Steps.begin(), session.Steps.end(), m_Floor);
    session.GetStep = [this] { return m_Floor; };
    return session;
}

std::vector<ExtraSpawn> DungeonEventBehaviour::GetExtraEnemies(const MatchData&) const
{
    if (!HasBoss(m_Floor + 1))
        return {};
    // The setting counts waves from 1, the spawn from 0: 3 becomes 2, and a setting of 0 still
    // means the first wave.
    return {{Setting().GetBoss(m_Floor), Setting().m_BossSpawnPos, Setting().m_BossSpawnDelay,
        std::max(Setting().m_BossSpawnInWave - 1, 0)}};
}

void DungeonEventBehaviour::OnEnemyKilled(const EnemySettingId& enemy, int, bool)
{
    if (Data().IsInRun() && HasBoss(m_Floor + 1) && enemy == Setting().GetBoss(m_Floor))
        Data().SetBossKilled();
}

bool DungeonEventBehaviour::GoOn(MatchData& match)
{
    Data().WinFloor();
    Save();
    // WinFloor() has moved the data on, but m_Floor is still the floor just won, so + 1 gives its
    // number.
    TellVictory(m_Floor + 1);
    // m_Floor stays on the last floor here, since Finish() and the title still speak of it. In a
    // run of 3 from index 6 it remains 8, shown as floor 9.
    if (Data().GetWonFloors() >= Setting().m_SessionFloors)
        return false;
    m_Floor = Data().GetFloorIndex();
    match.StageId = Setting().GetStage(m_Floor);
    return true;
}

void DungeonEventBehaviour::TellVictory(int floorNumber) const
{
    Deed won{DeedKind::DungeonFloorWon, EventId().GetGuid()};
    won.Reached = floorNumber;
    Messages::Publish(DEED_DONE, won);
}

void DungeonEventBehaviour::BattleStarts(const MatchData& match)
{
    Service<IAnalyticGameService>().DungeonStart({
        .Name = EventId().ToString(),
        .Floor = m_Floor + 1,
        .SpawnPreset = match.StageId->SpawnPreset.ToString(),
        .Outfit = GetBattleOutfit(Context()),
    });
}

SceneryData DungeonEventBehaviour::Finish(const MatchData& match)
{
    // Reported before the rewards are claimed: HasBoss() counts from the run's first floor, which
    // is known only while the run is open.
    Service<IAnalyticGameService>().DungeonEnd({
        .Name = EventId().ToString(),
        .Floor = m_Floor + 1,
        .Wave = match.Wave + 1,
        .Power = Service<IGameAttributeProviderService>().GetPlayerCharacterPower(),
        .WantedPower = static_cast<int64_t>(Data().GetPower() * 100),
        .BossSpawned = HasBoss(m_Floor + 1) && match.Wave + 1 >= Setting().m_BossSpawnInWave,
        .Won = match.Win,
        .Dice = match.DicesUsed,
        .HeroesJson = match.GetSpawnedHeroesJson(),
        .MainWeapon = match.GetMainWeapon(),
    });
    GameFinishData finish;
    finish.StageSettingId = match.StageId;
    DungeonFinishData dungeon;
    dungeon.Floor = m_Floor + 1;
    // Must be read before ClaimRewards(), which takes the new floors, so that none would be left
    // to count.
    dungeon.IsRecord = match.Win && Data().CountNewFloors() > 0;
    finish.RewardInfo = ClaimRewards(match.Win, match.Completion());
    // Only after the pay, so that the fall can't touch the floors being paid for.
    if (!match.Win)
        Data().LoseFloor();
    return {finish, dungeon};
}

// --- what it pays

ItemList DungeonEventBehaviour::Roll(const RollTableSettingId& table, int times) const
{
    // An empty table or 0 times gives an empty list, so callers can pass a yes or no as the number
    // of rolls.
    ItemList items;
    for (int i = 0; i < times && !table.IsEmpty(); ++i)
        std::ranges::move(Service<RollTableService>().GetItems(table), std::back_inserter(items));
    return items;
}

RewardInfo DungeonEventBehaviour::ClaimRewards(bool win, float completion)
{
    const DungeonEventSetting& setting = Setting();
    ItemList rewards = Roll(setting.m_FloorProgressRewardTableId, Data().GetWonFloors());
    const auto add
        = [&rewards](const ItemList& items) { std::ranges::copy(items, std::back_inserter(rewards)); };
    // The floor that was lost pays one roll in part. At a completion of 0.34, 10 of an item become
    // 3, and a single one rounds to 0 and is left out.
    if (!win)
        for (InventoryItemCreateData item : Roll(setting.m_FloorProgressRewardTableId, 1)) {
            item.Count = eng::nearestInt(static_cast<float>(item.Count) * completion);
            if (item.Count > 0)
                rewards.push_back(item);
        }
    // Takes the new floors rather than counting them, so that the reward for a first victory isn't
    // paid again by the next run.
    add(Roll(setting.m_FloorDefeatedRewardTableId, Data().TakeNewFloors()));
    add(Roll(setting.m_BossKilledRewardTableId, Data().HasKilledBoss()));
    add(Roll(setting.m_CompletedRewardTableId, win));
    MergeStackableItems(rewards);
    // Closed and saved before the goods are handed out, so that a later SettleRun() finds no run
    // to pay a second time.
    Data().EndRun();
    Save();
    return Service<IInventoryController>().ClaimReward(rewards, setting.m_InventorySource);
}

RewardPreview DungeonEventBehaviour::GetLoot(const MatchData&, float completion) const
{
    if (completion >= 1)
        return {}; // what the next floors bring depends on how many they are
    const DungeonEventSetting& setting = Setting();
    RewardPreview all;
    const auto add = [&all, this](const RollTableSettingId& table, float times) {
        if (!table.IsEmpty())
            std::ranges::move(TakeShare(Service<RollTableService>().GetRewardPreview(table), times),
                std::back_inserter(all));
    };
    // Two floors won and half of the third make 2.5 shares. This only previews: the new floors are
    // counted, not taken, and stay there for ClaimRewards().
    add(setting.m_FloorProgressRewardTableId, static_cast<float>(Data().GetWonFloors()) + completion);
    add(setting.m_FloorDefeatedRewardTableId, static_cast<float>(Data().CountNewFloors()));
    add(setting.m_BossKilledRewardTableId, Data().HasKilledBoss());
    return all;
}

ItemList DungeonEventBehaviour::GetDoubled(const RewardInfo& reward) const
{
    return Service<StageRewards>().GetDoubled(reward);
}

RewardInfo DungeonEventBehaviour::ClaimDoubled(const MatchData&, const RewardInfo& reward)
{
    // Works out the goods through GetDoubled(), as the preview does, so that both follow the same
    // rule.
    return Service<IInventoryController>().ClaimReward(GetDoubled(reward), Setting().m_InventorySource);
}

// --- for screens

std::string DungeonEventBehaviour::GetTitle(const MatchData&) const
{
    return LocalizedTermId("DUNGEON_FLOOR").GetTranslationFormatted(m_Floor + 1);
}

std::string DungeonEventBehaviour::GetPlace(const MatchData&) const
{
    return Setting().m_EventName.GetTranslation();
}

std::string DungeonEventBehaviour::GetPriceOfLeaving(const MatchData&) const
{
    // Leaving costs nothing on the first floor, below which one can't fall, nor where each run
    // begins at the first anyway.
    const bool canFall = m_Floor > 0 && !Setting().m_AlwaysStartFromFirstFloor;
    return canFall ? LocalizedTermId("DUNGEON_LEAVE").GetTranslation() : "";
}

} // namespace Corvane
