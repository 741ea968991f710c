#include "abilities/loot/ClaimedReward.h"
#include "framework/IContext.h"
#include "quests/awards/AwardService.h"
#include "quests/screens/GoalListWidget.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// What the player has achieved in all this time, and what comes next.
class AwardScreen final : public SimpleScreen, public IStarteableWithContext {
    DESCRIBED(AwardScreen, SimpleScreen)
    FIELD(eng::Handle<GoalListWidget>, m_Awards);
    FIELD(std::vector<std::string>, m_TierHues); // of the icons' slots; the last one stays
    FIELD(eng::AssetAddress, m_SecretIcon); // for awards that are still secret, with these words
    FIELD(LocalizedTermId, m_SecretName);
    FIELD(LocalizedTermId, m_SecretText);
    FIELD(eng::Handle<GuiButton>, m_ClaimAllButton);
    FIELD(eng::Handle<eng::Object>, m_ClaimAllGroup); // shown while several wait
    std::vector<AwardService*> m_Families;

    void OnStart(IContext& context) override
    {
        m_Families
            = {context.Services().Require<MedalService>(), context.Services().Require<AchievementService>()};
        m_Awards->ClaimClicked.add({this, &AwardScreen::OnClaim});
        m_ClaimAllButton->SetListener({this, &AwardScreen::OnClaimAll});
    }
    void OnShow(bool) override { Refresh(); }

    void Refresh()
    {
        std::vector<GoalRow> rows;
        for (const AwardService* family : m_Families)
            for (const Award* award : family->GetAwards())
                rows.push_back(Describe(*award));
        m_Awards->Show(rows);
        m_ClaimAllGroup->setActive(std::ranges::count(rows, GoalRow::State::Ready, &GoalRow::Status) > 1);
    }

    GoalRow Describe(const Award& award) const
    {
        const AwardSetting& settings = *award.Setting;
        const RewardLadder ladder = settings.Ladder();
        const RewardStep& tier = ladder.Steps[award.StepIndex(ladder)];
        GoalRow row;
        row.Id = settings.GetGuid();
        if (award.IsHidden()) {
            row.Icon = m_SecretIcon;
            row.Hue = "stone";
            row.Name = m_SecretName.GetTranslation();
            row.Description = m_SecretText.GetTranslation();
            return row;
        }
        const size_t frame = settings.Tiers.size() > 1 ? award.StepIndex(ladder)
                                                       : static_cast<size_t>(settings.SingleTierRarity);
        row.Icon = settings.Icon;
        row.Hue = m_TierHues.at(std::min(frame, m_TierHues.size() - 1));
        row.Name = settings.AwardName.GetTranslation();
        if (award.TimesRepeated() > 0 && !settings.IsOneTime) // how often he has begun it, this time included
            row.Name += " ×" + std::to_string(AddCounts(award.TimesRepeated(), 1));
        const int before = CountBefore(award, ladder), goal = AddCounts(before, tier.Goal);
        row.Description = settings.GetDescription(goal);
        row.Count = {
            award.IsOver(ladder) ? goal : std::min(AddCounts(before, award.CountOfStep(ladder)), goal), goal};
        row.Progress = static_cast<float>(row.Count.x) / static_cast<float>(std::max(1, goal));
        row.Rewards = tier.Rewards;
        if (award.IsOver(ladder))
            row.Status = GoalRow::State::Finished;
        else if (award.CanClaim(ladder))
            row.Status = GoalRow::State::Ready;
        return row;
    }

    /// What led to earlier rewards. Players see it in the count and in the goal: nobody likes to begin anew.
    int CountBefore(const Award& award, const RewardLadder& ladder) const
    {
        const int all = award.Setting->Counts->CountThatHolds(award.Count(), Context());
        const bool hasLastInIt = award.IsOver(ladder) && ladder.Counts == RewardLadder::Goals::SinceReward;
        return std::max(0, all - award.CountOfStep(ladder) - (hasLastInIt ? ladder.Steps.back().Goal : 0));
    }

    void OnClaimAll()
    {
        RewardInfo all;
        for (AwardService* family : m_Families)
            for (const Award* award : family->GetAwards())
                while (const auto reward = family->ClaimReward(award->Setting)) // tier by tier
                    all.AddMerge(*reward);
        const eng::Vec3 from = m_ClaimAllButton->object().position();
        m_Awards->BeginAnew();
        Refresh();
        ShowClaimed(Context(), std::move(all), from, Uncounted::InNotice);
    }
    void OnClaim(GoalRowWidget& row)
    {
        std::optional<RewardInfo> reward;
        for (AwardService* family : m_Families)
            if (!reward)
                reward = family->ClaimReward(AwardSettingId(row.Id()));
        Refresh();
        if (reward)
            ShowClaimed(Context(), *reward, row.RewardPosition(), Uncounted::InNotice);
    }
};

} // namespace Corvane
