#include "cards/CardService.h"
#include "cards/CharacterInventoryService.h"
#include "cards/IGameAttributeProviderService.h"
#include "castle/buildings/ResourceSystemUserData.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StoryActs.h"
#include "castle/wall/CastleSkinService.h"
#include "events/leagues/LeagueSetting.h"
#include "events/leagues/LeaguesUserData.h"
#include "framework/IContext.h"
#include "inventory/items/UnitInventory.h"
#include "offers/IVipSystemService.h"
#include "quests/IUserLevelService.h"
#include "quests/goals/GoalSettings.h"
#include "quests/system/QuestSystemSettings.h"
#include "quests/system/QuestUserData.h"
#include "settings/SettingsManager.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {

ENUMERATION(GoalMeasure, PlayerLevel, CastleLevel, GearLevel, GearAtLevel, HeroesAtLevel, GemsInGear,
    BuildingsAtLevel, League, VipPasses, DaysPlayed, Power, StageReached, StagesOfAct, DaysSinceStart)

/// Something that the player has to reach, whichever way: "Reach level 5", "Have 3 heroes at level 2".
class MeasuringGoalSettings final : public GoalSettings {
    DESCRIBED(MeasuringGoalSettings, GoalSettings)
public:
    FIELD(GoalMeasure, What) = GoalMeasure::PlayerLevel; // what the player must have reached
    FIELD(int, Count) = 1;
    FIELD(int, Level) = 1; // that gear, heroes or buildings must have to be counted
    FIELD(UnitCardType, Cards) = UnitCardType::Hero; // what counts as a hero
    FIELD(EquipmentSlotType, Slot) = EquipmentSlotType::Head; // of the one piece of gear that counts
    FIELD(std::vector<EquipmentSlotType>, Slots); // of several, for gems
    FIELD(std::vector<ResourcesVendorSettingId>, Buildings); // that count; none: all
    FIELD(std::vector<VipPassSettingId>, Passes); // that count; none: all
    FIELD(bool, ForLife) = false; // only passes without an end
    FIELD(StoryActSettingId, Act); // whose won stages count, at its difficulty
    FIELD(QuestSystemVendorSettingId, Vendor); // whose period the days are counted in

private:
    struct Measure {
        std::vector<DeedKind> Changes; // after which it's read again
        int (*Read)(const MeasuringGoalSettings& goal, IContext& context);
    };
    const Measure& GetMeasure() const;

    int Target() const override { return Count; }
    bool IsMeasured() const override { return true; }
    int OnActivate(int, IContext& context) const override { return GetMeasure().Read(*this, context); }
    int OnDeed(int count, const Deed& deed, IContext& context) const override
    {
        return std::ranges::count(GetMeasure().Changes, deed.Kind) > 0 ? GetMeasure().Read(*this, context)
                                                                       : count;
    }
    std::string Subject(int target) const override
    {
        if (What == GoalMeasure::StagesOfAct)
            return Act->GetStoryActName();
        return What == GoalMeasure::League
            ? SettingsManager::Get<LeagueSetting>()->GetPlaceOfRank(target - 1).GetName()
            : std::to_string(Level);
    }
};

const MeasuringGoalSettings::Measure& MeasuringGoalSettings::GetMeasure() const
{
    using Goal = MeasuringGoalSettings;
    static const std::map<GoalMeasure, Measure> measures{
        {GoalMeasure::PlayerLevel,
            {{DeedKind::LevelReached},
                [](const Goal&, IContext& context) {
                    return context.Service<IUserLevelService>().GetLevel();
                }}},
        {GoalMeasure::CastleLevel,
            {{DeedKind::CastleUpgraded},
                [](const Goal&, IContext& context) {
                    return context.Service<CastleSkinService>().GetCastleLevel();
                }}},
        {GoalMeasure::GearLevel,
            {{DeedKind::GearUpgraded},
                [](const Goal& goal, IContext& context) {
                    return context.Service<CharacterInventoryService>().GetEquipmentLevel(goal.Slot);
                }}},
        {GoalMeasure::GearAtLevel,
            {{DeedKind::GearUpgraded},
                [](const Goal& goal, IContext& context) {
                    const auto& gear = context.Service<CharacterInventoryService>();
                    return static_cast<int>(std::ranges::count_if(AllEquipmentSlots,
                        [&](EquipmentSlotType slot) { return gear.GetEquipmentLevel(slot) >= goal.Level; }));
                }}},
        {GoalMeasure::HeroesAtLevel,
            {{DeedKind::CardUpgraded},
                [](const Goal& goal, IContext& context) {
                    const auto& cards = context.Service<CardService>();
                    const auto heroes = cards.GetCompleteCardList(goal.Cards, CardService::Unlocked::Only);
                    return static_cast<int>(std::ranges::count_if(
                        heroes, [&](int card) { return cards.GetCard(card)->GetLevel() >= goal.Level; }));
                }}},
        {GoalMeasure::GemsInGear,
            {{DeedKind::GemEquipped, DeedKind::GearSetChosen},
                [](const Goal& goal, IContext& context) {
                    const auto& gear = context.Service<CharacterInventoryService>();
                    std::ptrdiff_t count = 0;
                    for (const EquipmentSlotType slot :
                        goal.Slots.empty() ? std::vector{goal.Slot} : goal.Slots)
                        count += std::ranges::count_if(
                            gear.GetEquippedGems(slot), [](int gem) { return gem != -1; });
                    return static_cast<int>(count);
                }}},
        {GoalMeasure::BuildingsAtLevel,
            {{DeedKind::BuildingBuilt, DeedKind::BuildingUpgraded},
                [](const Goal& goal, IContext& context) {
                    return static_cast<int>(
                        std::ranges::count_if(context.UserData().Require<ResourceSystemUserData>()->m_Vendors,
                            [&](const ResourceVendorData& building) {
                                return building.m_State >= ResourceVendorState::Building // paid for
                                    && building.m_VendorLevel >= goal.Level
                                    && (goal.Buildings.empty()
                                        || std::ranges::count(goal.Buildings, building.m_VendorId) > 0);
                            }));
                }}},
        {GoalMeasure::League,
            {{DeedKind::LeagueReached},
                [](const Goal&, IContext& context) {
                    const auto& data = *context.UserData().Require<LeaguesUserData>();
                    return std::max(data.PlayerRank, data.MaxRankReached) + 1;
                }}},
        {GoalMeasure::VipPasses,
            {{DeedKind::VipChanged},
                [](const Goal& goal, IContext& context) {
                    using enum IVipSystemService::Lasting;
                    return context.Service<IVipSystemService>().CountPasses(
                        goal.Passes, goal.ForLife ? ForLife : Any);
                }}},
        {GoalMeasure::DaysPlayed,
            {{DeedKind::DayCounted},
                [](const Goal& goal, IContext& context) -> int {
                    return context.UserData().Require<QuestUserData>()->GetVendor(goal.Vendor).UniqueDays;
                }}},
        {GoalMeasure::Power,
            {{DeedKind::PowerChanged},
                [](const Goal&, IContext& context) {
                    return static_cast<int>(std::min<int64_t>(INT32_MAX,
                        context.Services()
                            .Require<IGameAttributeProviderService>()
                            ->GetPlayerCharacterPower()));
                }}},
        {GoalMeasure::StageReached,
            {{DeedKind::StageOpened},
                [](const Goal&, IContext& context) {
                    const auto& castle = context.Service<CastleService>();
                    return castle.GetMainCastleProgressionLevel();
                }}},
        {GoalMeasure::StagesOfAct,
            {{DeedKind::BattleWon}, // the castle knows of the victory by then
                [](const Goal& goal, IContext& context) {
                    const auto& castle = context.Service<CastleService>();
                    const StageDifficulty difficulty = context.Service<StoryActs>().DifficultyOf(goal.Act);
                    return static_cast<int>(
                        std::ranges::count_if(goal.Act->Stages, [&](const StageSettingId& stage) {
                            return castle.IsStageCleared(stage, difficulty);
                        }));
                }}},
        {GoalMeasure::DaysSinceStart,
            {{DeedKind::DayPlayed},
                [](const Goal&, IContext& context) {
                    const auto& time = context.Service<ITimeService>();
                    return static_cast<int>((time.UtcNow() - time.FirstStartTimeUtc()).totalDays());
                }}},
    };
    return measures.at(What);
}

} // namespace Corvane
