/*
 * Carries a player through the stages of an empire event. The saved m_Progress holds the won
 * stages and also marks such as seen or left, while m_Stage is the stage of the battle at hand. A
 * battle goes from OnPlayClick through GetRequest to Prepare, which sets m_Stage; the battle's
 * other methods read it, and Finish pays, raises the progress and saves. The player's power is
 * taken once at a new run, and enemies and power levels are reckoned from it.
 */
#include "events/empire/EmpireEventBehaviour.h"

#include "abilities/loot/RollTableService.h"
#include "ads/IAnalyticGameService.h"
#include "battle/run/GameFinishData.h"
#include "battle/run/MatchData.h"
#include "battle/run/MatchMakingService.h"
#include "cards/IGameAttributeProviderService.h"
#include "castle/BattleOutfit.h"
#include "castle/campaign/CastleSetting.h"
#include "events/EventMessages.h"
#include "events/empire/EmpireEventsService.h"
#include "events/empire/EmpireGameFinishData.h"
#include "inventory/IInventoryController.h"
#include "quests/Deeds.h"

namespace Corvane {

// --- the way of a run

void EmpireEventBehaviour::OnStart(Run run)
{
    // The power is fixed here for the whole run, so growing stronger during it doesn't make the
    // enemies stronger.
    if (run == Run::New)
        Data().m_StartingPlayerPower = eng::cut<int>(
            static_cast<double>(Service<IGameAttributeProviderService>().GetPlayerCharacterPower()));
    // Below zero means that no point is chosen yet; a point once given stays when the run is
    // started again.
    if (Data().m_PointId < 0)
        Data().m_PointId = Service<EmpireEventsService>().GetPointId(Setting());
    // The end can only come nearer: a later start reckons a later limit, and the minimum keeps the
    // earlier end.
    if (Setting().m_SingleTimeEvent)
        SetEndTime(
            std::min(GetEndTime(), Now() + Settings<EmpireEventsCommonSetting>().m_MaxSingleEventTime));
    Save();
}

void EmpireEventBehaviour::OnEnded()
{
    if (Setting().m_SingleTimeEvent)
        UserData<EventeryUserData>().AddCompletedEvent(EventId());
    if (!Setting().m_SingleTimeEvent || !IsEventFinished()) // else its last victory was its end
        ReportEnd();
}

void EmpireEventBehaviour::ReportEnd() const
{
    Service<IAnalyticGameService>().EmpireFinish(EventId().ToString(), GetWinCount(), IsEventFinished());
}

// --- what the map and its lists show

void EmpireEventBehaviour::SetProgress(int progress)
{
    Data().m_Progress = progress;
    Save();
}

void EmpireEventBehaviour::MarkAsSeen()
{
    // The marks share m_Progress with the won stages, so this test must come first, or the mark
    // could overwrite victories.
    if (IsUnseen())
        SetProgress(EmpireEventUserData::Seen);
}

void EmpireEventBehaviour::MarkAsOpened()
{
    if (IsNew())
        SetProgress(0);
}

bool EmpireEventBehaviour::TakeLeave()
{
    // Equality holds only once: after the last of 5 stages the progress is 5, and leaving makes it
    // 6, so a second call answers false.
    if (Data().m_Progress != Setting().GetStageCount())
        return false;
    constexpr int Farewell = 4; // seconds, on the map
    // The event ends after the farewell, or at its own end if that is sooner.
    if (Setting().m_SingleTimeEvent)
        SetEndTime(std::min(GetEndTime(), Now() + eng::TimeSpan::ofSeconds(Farewell)));
    SetProgress(Data().m_Progress + 1);
    return true;
}

void EmpireEventBehaviour::WinStages_Debug(int count)
{
    // A negative count takes victories away, but not below 0, and a finished event is left as it
    // is.
    if (!IsEventFinished())
        SetProgress(std::clamp(GetWinCount() + count, 0, Setting().GetStageCount()));
}

std::string EmpireEventBehaviour::GetFact() const
{
    // With its name: several places share one tile.
    return LocalizedTermId("EMPIRE_PLACE_WON")
        .GetTranslationFormatted(
            Setting().m_EventName.GetTranslation(), GetWinCount(), Setting().GetStageCount());
}

EventNews EmpireEventBehaviour::GetNews() const
{
    return IsEventFinished() ? EventNews::Finished : IsNew() ? EventNews::New : EventNews::None;
}

// --- the ladder

float EmpireEventBehaviour::GetDifficultyMultiplier() const
{
    return Settings<EmpireEventsCommonSetting>().GetDifficultyMultiplier(Setting().m_RaritySettingId);
}

std::vector<int> EmpireEventBehaviour::GetPowerLevels() const
{
    return Setting().m_LocationId->CalculateEmpireEventStagesPower(Setting().m_StartingPowerLevel,
        Setting().m_EndingPowerLevel, Setting().GetStageCount(), Data().m_StartingPlayerPower,
        GetDifficultyMultiplier());
}

ItemList EmpireEventBehaviour::GetFixedRewards(int stage) const
{
    const EmpireStageSettings& settings = Setting().GetStage(stage);
    ItemList rewards = settings.StageRewards;
    // What is promised depends on the inventory at this moment: a player who owns the item already
    // gets the substitute. Finish therefore has to ask before it claims, or the item just received
    // would count as owned.
    for (const EmpireSpecialReward& special : settings.SpecialRewards)
        rewards.push_back(Service<IInventoryController>().HasItem(special.Item.Sid)
                ? special.RewardIfAlreadyHas
                : special.Item);
    return rewards;
}

EmpireEventBehaviour::Spoils EmpireEventBehaviour::GetRewardsWithPreviews(int stage) const
{
    const RollTableSettingId& table = Setting().GetStage(stage).RollTableId;
    Spoils spoils{GetFixedRewards(stage),
        table.IsEmpty() ? RewardPreview() : Service<RollTableService>().GetRewardPreview(table)};
    // A fixed reward with the same icon as a preview is folded into it, so that it isn't listed
    // twice: 100 fixed and a preview with Least 20 and ItemCount 50 become 120 and 150. Items
    // without a match stay in Rewards.
    std::erase_if(spoils.Rewards, [&](const InventoryItemCreateData& item) {
        const auto same
            = std::ranges::find(spoils.Previews, item.Sid->ItemIcon(), &RewardItemPreview::ItemIcon);
        if (same == spoils.Previews.end())
            return false;
        same->Least += item.Count;
        same->ItemCount += item.Count;
        return true;
    });
    return spoils;
}

// --- a battle

MatchRequest EmpireEventBehaviour::GetRequest()
{
    MatchRequest request;
    request.Castle = Setting().m_LocationId;
    // Only a start value; Prepare puts in the stage that follows from the win count.
    request.Stage = Setting().m_LocationId->Stages.front();
    request.BackToScenery = Settings<EmpireEventsCommonSetting>().m_MainScenery;
    request.Event = EventId();
    request.Host = this;
    // The price depends on the stages won so far, so each battle needs a request of its own.
    request.Price = {Setting().GetEntranceCost(GetWinCount())};
    request.PriceSource = Setting().m_InventorySource;
    return request;
}

eng::Task<> EmpireEventBehaviour::OnPlayClick()
{
    if (IsEventFinished())
        co_return;
    Service<EmpireEventsService>().ResetRevivePrice();
    co_await Service<MatchMakingService>().PlayInstant(GetRequest());
}

void EmpireEventBehaviour::Prepare(MatchData& match)
{
    // Kept apart from the win count, which Finish raises: after winning stage index 3 the progress
    // is 4, but title, loot and rewards must still speak of 3.
    m_Stage = GetWinCount();
    match.StageId = *match.LocationId->GetStage(m_Stage, CastleSetting::AtEnd::StartAgain);
}

BasicAttributeProviderSetting EmpireEventBehaviour::GetEnemyAttributes(const MatchData& match) const
{
    const float multiplier = match.LocationId->GetEmpireDifficultyMultiplier(
        Setting().m_StartingPowerLevel, Data().m_StartingPlayerPower, GetDifficultyMultiplier());
    BasicAttributeProviderSetting enemies = match.LocationId->CommonGlobalAttributes.GetAttributes(m_Stage);
    // The stage's attributes are all scaled by the same factor, so their proportions stay.
    for (ItemAttribute& attribute : enemies.Attributes)
        attribute.V *= static_cast<double>(multiplier);
    return enemies;
}

RollSession EmpireEventBehaviour::GetCards(const MatchData& match) const
{
    RollSession session;
    session.Rules = match.StageId->GetBonusAbilityRollRules(Context());
    session.ExclusiveChanceMultiplier = match.StageId->ExclusiveCardChanceMultiplier;
    return session;
}

std::vector<ExtraSpawn> EmpireEventBehaviour::GetExtraEnemies(const MatchData&) const
{
    const EmpireStageSettings& stage = Setting().GetStage(m_Stage);
    // A boss needs both the stage type and an id; either alone adds nobody.
    if (stage.StageType != EEmpireEventStageType::Boss || stage.m_BossId.IsEmpty())
        return {};
    return {{stage.m_BossId, stage.m_BossSpawnPos, stage.m_BossSpawnDelay, stage.m_BossSpawnInWave}};
}

void EmpireEventBehaviour::BattleStarts(const MatchData& match)
{
    Service<IAnalyticGameService>().EmpireStart({
        .Name = EventId().ToString(),
        .Number = m_Stage,
        .SpawnPreset = match.StageId->SpawnPreset.ToString(),
        .Outfit = GetBattleOutfit(Context()),
    });
}

bool EmpireEventBehaviour::OffersRevive(const MatchData&) const
{
    return Service<EmpireEventsService>().IsReviveAvailable();
}

SceneryData EmpireEventBehaviour::Finish(const MatchData& match)
{
    Service<IAnalyticGameService>().EmpireEnd({
        .Name = EventId().ToString(),
        .Number = m_Stage,
        .Won = match.Win,
        .Dice = match.DicesUsed,
        .Revives = match.RevivesUsed,
        .HeroesJson = match.GetSpawnedHeroesJson(),
        .MainWeapon = match.GetMainWeapon(),
    });
    GameFinishData finish;
    finish.StageSettingId = match.StageId;
    if (match.Win) {
        const RollTableSettingId& table = Setting().GetStage(m_Stage).RollTableId;
        // Kept beyond this call, because ClaimDoubled pays these same items again instead of
        // rolling anew.
        m_Loot = table.IsEmpty() ? ItemList() : Service<RollTableService>().GetItems(table);
        ItemList rewards = GetFixedRewards(m_Stage);
        rewards.insert(rewards.end(), m_Loot.begin(), m_Loot.end());
        MergeStackableItems(rewards);
        finish.RewardInfo = Service<IInventoryController>().ClaimReward(rewards, Setting().m_InventorySource);
        // Without rolled loot there is nothing to double, even if fixed rewards were paid.
        finish.RewardInfo.CanUserDoubleGolds = !m_Loot.empty();
        Data().m_Progress = m_Stage + 1;
        Deed won{DeedKind::EmpireStageWon, EventId().GetGuid()};
        won.Reached = m_Stage + 1;
        Messages::Publish(DEED_DONE, won);
    }
    Save();
    // Asked after the progress was raised, so the last victory itself reports the end.
    if (match.Win && IsEventFinished()) {
        Messages::Publish(EventMessages::EVENT_COMPLETED);
        ReportEnd();
    }
    return {finish, EmpireGameFinishData(EventId(), GetWinCount())};
}

// --- for screens

std::string EmpireEventBehaviour::GetTitle(const MatchData& match) const
{
    return match.LocationId->StageTemplate.GetTranslationFormatted(m_Stage + 1);
}

std::string EmpireEventBehaviour::GetPlace(const MatchData&) const
{
    return Setting().m_EventName.GetTranslation();
}

RewardPreview EmpireEventBehaviour::GetLoot(const MatchData&, float completion) const
{
    if (completion < 1)
        return {}; // all or nothing
    // Fixed rewards that found no preview to join are added as entries of their own.
    auto [rewards, loot] = GetRewardsWithPreviews(m_Stage);
    for (const InventoryItemCreateData& item : rewards)
        loot.push_back(
            {item.Sid->ItemIcon(), item.Sid->GetItemRarity(), item.Count, item.Sid->GetItemName()});
    return loot;
}

/// Only the loot: what a stage promises comes once.
RewardInfo EmpireEventBehaviour::ClaimDoubled(const MatchData&, const RewardInfo&)
{
    return Service<IInventoryController>().ClaimReward(m_Loot, Setting().m_InventorySource);
}

} // namespace Corvane
