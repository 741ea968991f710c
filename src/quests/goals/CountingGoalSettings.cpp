#include "battle/agents/enemies/BaseEnemySetting.h"
#include "castle/ICastleService.h"
#include "castle/campaign/StageSetting.h"
#include "framework/IContext.h"
#include "quests/goals/GoalSettings.h"
#include "settings/SettingObject.h"

namespace Corvane {

/// So many deeds of one kind: "Defeat 150 enemies", "Win stage 3".
class CountingGoalSettings final : public GoalSettings {
    DESCRIBED(CountingGoalSettings, GoalSettings)
    FIELD(DeedKind, What) = DeedKind::None;
    FIELD(std::vector<SettingsID<SettingObject>>, Of); // only what was done to one of these; none: to any
    FIELD(int, Count) = 1;

    int Target() const override { return Count; }

    /// Stages that were won before the quest came needn't be won again.
    int OnActivate(int count, IContext& context) const override
    {
        if (What != DeedKind::StageWon || Of.empty())
            return count;
        const auto& castle = *context.Services().Require<ICastleService>();
        const auto won = std::ranges::count_if(Of, [&](const auto& stage) {
            return castle.IsStageCleared(StageSettingId(stage.GetGuid()), StageDifficulty::Common);
        });
        return std::max(count, static_cast<int>(won));
    }

    int OnDeed(int count, const Deed& deed, IContext&) const override
    {
        const bool counts = deed.Kind == What
            && (Of.empty() || std::ranges::find(Of, deed.Subject, &SettingsIDBase::GetGuid) != Of.end());
        return counts ? AddCounts(count, deed.Count) : count;
    }

    std::string Subject() const override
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
};

} // namespace Corvane
