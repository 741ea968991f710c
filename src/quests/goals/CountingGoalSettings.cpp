#include "battle/agents/enemies/BaseEnemySetting.h"
#include "castle/ICastleService.h"
#include "castle/campaign/StageSetting.h"
#include "events/IEventeryService.h"
#include "events/dungeon/DungeonEventBehaviour.h"
#include "framework/IContext.h"
#include "inventory/IItemSettings.h"
#include "inventory/InventoryItemCreateData.h"
#include "quests/goals/GoalSettings.h"
#include "quests/system/QuestUserData.h"
#include "settings/CheckedClass.h"
#include "settings/CheckedNumbers.h"
#include "settings/SettingObject.h"

namespace Corvane {

namespace {

/// By which settings a goal narrows such deeds down. What isn't here tells neither to whom nor with what.
struct Concerned {
    std::vector<DeedKind> Deeds;
    std::string_view Of, With = {};
};

const Concerned& WhatConcerns(DeedKind deed)
{
    using enum DeedKind;
    static const Concerned nothing;
    static const Concerned all[] = {
        {{StageWon}, "StageSetting", "CastleSkinSetting"},
        {{StageRaided}, "StageSetting"},
        {{DungeonFloorWon}, "DungeonEventSetting"},
        {{EmpireStageWon}, "EmpireEventSetting"},
        {{EnemyDefeated, EnemyDefeatedByHand, BestiaryClaimed}, "BaseEnemySetting"},
        {{CardChosen}, "BonusAbilitySetting"},
        {{ChestOpened, PrizeFound}, "ChestSetting"},
        {{ItemEarned, ItemSpent}, "ItemSettings", "RaritySetting"},
        {{CardUpgraded}, "BaseUnitSetting"},
        {{GearUpgraded}, "EquipmentSetting"},
        {{GemEquipped}, "GemSetting"},
        {{GemsCombined}, "RaritySetting"},
        {{BuildingBuilt, BuildingUpgraded, HarvestBrought}, "ResourcesVendorSetting"},
        {{ProductTaken}, "ShopProductSettings"},
        {{VideoWatched, InterstitialSeen}, "AdvertisementActionSetting"},
        {{QuestDone}, "QuestSettings", "QuestSystemGroupSetting"},
        {{DayCounted}, "QuestSystemVendorSetting"},
    };
    for (const Concerned& each : all)
        if (std::ranges::count(each.Deeds, deed) > 0)
            return each;
    return nothing;
}

} // namespace

/// So many deeds of one kind: "Defeat 150 enemies", "Win stage 3 with a whole wall". Whatever else is set
/// narrows them down.
class CountingGoalSettings final : public GoalSettings {
    DESCRIBED(CountingGoalSettings, GoalSettings)
    FIELD(DeedKind, What) = DeedKind::None; // the deed that counts
    FIELD(std::vector<SettingsID<SettingObject>>, Of); // only what was done to one of these; none: to any
    FIELD(std::vector<SettingsID<SettingObject>>, With); // only with one of these: rarities, castles
    FIELD(std::vector<SettingsID<SettingObject>>, Without); // never with one of these
    FIELD(EnemyRace, Race) = EnemyRace::None;
    FIELD(int, Category) = 0; // only items of this one of ItemCategory; 0: of any
    FIELD(std::vector<PriceType>, PriceTypes); // only products that are paid so; none: in any way
    FIELD(float, WallFrom) = 0; // what must be left of the wall, 0 to 1 ...
    FIELD(float, WallBelow) = 2; // ... and what mustn't be any more
    FIELD(int, AtOnce) = 1; // so many enemies with the same attack count as one deed
    FIELD(bool, InARow) = false; // a day without playing lets the days begin anew
    FIELD(bool, Farthest) = false; // how far the best of them got counts, not how many there were
    FIELD(int, Count) = 1; // 0, with groups of quests: all others that everybody gets

    int Target() const override { return Count > 0 ? Count : CountOtherQuests(); }
    eng::Guid Thing() const override { return Of.size() == 1 ? Of.front().GetGuid() : eng::Guid(); }
    bool IsMeasured() const override { return Farthest; }

    /// Stages and floors that were won before the quest came needn't be won again.
    int OnActivate(int count, IContext& context) const override
    {
        if (What == DeedKind::DungeonFloorWon && Farthest)
            return std::max(count, GetBestFloor(context));
        if (What == DeedKind::QuestDone && !With.empty())
            return std::max(count, CountDoneQuests(context));
        const bool asksHow = !With.empty() || !Without.empty() || WallBelow <= 1; // nobody has saved that
        if (What != DeedKind::StageWon || Of.empty() || asksHow)
            return count;
        const auto& castle = context.Service<ICastleService>();
        const auto won = std::ranges::count_if(Of, [&](const auto& id) {
            const StageSettingId stage(id.GetGuid());
            return WallFrom > 0 ? castle.IsStageCompleted(stage, StageDifficulty::Common)
                                : castle.IsStageCleared(stage, StageDifficulty::Common);
        });
        // by design: who has won the one stage before gets that victory again each time the quest begins
        // to be watched, until it is done.
        return Of.size() == 1 ? AddCounts(count, static_cast<int>(won))
                              : std::max(count, static_cast<int>(won));
    }

    int CountDoneQuests(IContext& context) const // of these groups
    {
        return static_cast<int>(std::ranges::count_if(
            context.UserData().Require<QuestUserData>()->Quests(), [this](const Quest& quest) {
                return quest.Status() != QuestStatus::Ready && Names(With, quest.GroupId().GetGuid());
            }));
    }
    int CountOtherQuests() const
    {
        int count = 0;
        for (const auto& id : With)
            if (const auto* group = dynamic_cast<const QuestSystemGroupSetting*>(id.GetSettings());
                group && !group->ActivationCondition)
                for (const QuestSettingsId& quest : group->GetAllSettingIds())
                    count += quest->m_QuestEnabled
                        && std::ranges::none_of(
                            quest->Goals, [this](const auto& goal) { return goal.get() == this; });
        return std::max(count, 1);
    }

    int GetBestFloor(IContext& context) const // of the dungeons that are open
    {
        int best = 0;
        for (const auto& event : context.Service<IEventeryService>().GetActiveEvents())
            if (const auto* dungeon = dynamic_cast<const DungeonEventBehaviour*>(event.get()))
                if (Of.empty() || Names(Of, event->EventId().GetGuid()))
                    best = std::max(best, dungeon->GetBestFloorNumber());
        return best;
    }

    int OnDeed(int count, const Deed& deed, IContext& context) const override
    {
        if (!Counts(deed))
            return count;
        if (Farthest)
            return std::max(count, deed.Reached);
        if (Count == 0) // the others of a group: one may have been counted when this began
            return std::max(count, CountDoneQuests(context));
        return InARow && deed.InARow == 1 ? 1 : AddCounts(count, deed.Count);
    }

    int CountThatHolds(int count, const IContext& context) const override
    {
        return InARow ? context.UserData<QuestUserData>().GetDaysInARow() : count;
    }

    static bool Names(const std::vector<SettingsID<SettingObject>>& ids, const eng::Guid& id)
    {
        return std::ranges::find(ids, id, &SettingsIDBase::GetGuid) != ids.end();
    }

    bool Counts(const Deed& deed) const
    {
        return deed.Kind == What && (Of.empty() || Names(Of, deed.Subject))
            && (With.empty() || Names(With, deed.With)) && !Names(Without, deed.With)
            && (Race == EnemyRace::None || EnemySettingId(deed.Subject)->Race == Race)
            && (Category == 0 || ItemSettingsID(deed.Subject)->Category() == Category)
            && (PriceTypes.empty() || std::ranges::count(PriceTypes, deed.PaidBy) > 0)
            && (deed.Kind != DeedKind::StageWon || (deed.WallLeft >= WallFrom && deed.WallLeft < WallBelow))
            && (AtOnce <= 1 || deed.InARow % AtOnce == 0);
    }

    std::string Subject(int) const override
    {
        const SettingObject* first = Of.empty() ? nullptr : Of.front().GetSettings();
        if (const auto* enemy = dynamic_cast<const BaseEnemySetting*>(first))
            return enemy->EnemyName.GetTranslation();
        if (const auto* item = dynamic_cast<const IItemSettings*>(first))
            return item->GetItemName();
        if (const auto* stage = dynamic_cast<const StageSetting*>(first))
            return stage->LocationName.GetTranslation();
        return {};
    }

    static void CheckNarrowing(const CountingGoalSettings& goal, const std::string& member,
        const std::vector<SettingsID<SettingObject>>& ids, std::string_view wanted, Mistakes& mistakes)
    {
        if (wanted.empty() && !ids.empty())
            mistakes.push_back(member + " can't narrow down " + eng::nameOf(goal.What));
        for (const auto& id : ids)
            if (const SettingObject* thing = id.GetSettings();
                thing && !wanted.empty() && !eng::typeOf(*thing).isA(*eng::Type::find(wanted)))
                mistakes.push_back(
                    member + " leads to " + thing->GetPath() + ", which is no " + std::string(wanted));
    }

public:
    static Mistakes Check(const CountingGoalSettings& goal)
    {
        Mistakes mistakes;
        if (goal.What == DeedKind::None)
            mistakes.emplace_back("counts nothing: it has no What");
        if (goal.Count < 1 && (goal.What != DeedKind::QuestDone || goal.With.empty()))
            mistakes.emplace_back("has a Count of 0, but no groups of quests in With");
        const Concerned& concerned = WhatConcerns(goal.What);
        CheckNarrowing(goal, "Of", goal.Of, concerned.Of, mistakes);
        CheckNarrowing(goal, "With", goal.With, concerned.With, mistakes);
        CheckNarrowing(goal, "Without", goal.Without, concerned.With, mistakes);
        return mistakes;
    }
};

namespace {

const CheckedNumbers<CountingGoalSettings> Shares(NumberRange::Share, {"WallFrom"});
const CheckedClass<CountingGoalSettings> Checked(&CountingGoalSettings::Check);

} // namespace

} // namespace Corvane
