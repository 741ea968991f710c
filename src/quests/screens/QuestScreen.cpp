#include "abilities/loot/ClaimedReward.h"
#include "framework/IContext.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "quests/screens/GoalListWidget.h"
#include "quests/screens/QuestBigRewardWidget.h"
#include "quests/screens/QuestRow.h"
#include "quests/screens/QuestTabWidget.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// The player's quests, a tab for each kind of them.
class QuestScreen final : public SimpleScreen, public IStarteableWithContext {
    DESCRIBED(QuestScreen, SimpleScreen)
    FIELD(std::vector<eng::Handle<QuestTabWidget>>, m_Tabs);
    FIELD(eng::Handle<QuestBigRewardWidget>, m_QuestBigRewardWidget);
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget);
    FIELD(eng::Handle<eng::Object>, m_TimerGroup); // hidden for quests that stay
    FIELD(eng::Handle<TextHandler>, m_Chapter); // in its place, for those that come one after the other
    FIELD(LocalizedTermId, m_ChapterText);
    FIELD(eng::Handle<GoalListWidget>, m_Quests);
    FIELD(eng::Handle<GuiButton>, m_ClaimAllButton);
    FIELD(eng::Handle<eng::Object>, m_ClaimAllGroup); // shown while several wait, under whatever tabs
    eng::Handle<QuestTabWidget> m_OpenTab;
    bool m_IsOutdated = false;

    void OnStart(IContext&) override
    {
        Service<QuestSystemService>().Changed.add({this, &QuestScreen::OnChanged});
        m_QuestBigRewardWidget->Clicked.add({this, &QuestScreen::OnClaimBigReward});
        m_Quests->ClaimClicked.add({this, &QuestScreen::OnClaim});
        m_Quests->GoClicked.add({this, &QuestScreen::OnGo});
        m_ClaimAllButton->SetListener({this, &QuestScreen::OnClaimAll});
        for (const auto& tab : m_Tabs)
            tab->Clicked.add({this, &QuestScreen::Open});
    }

    /// Where a reward waits, or else the first one.
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_OpenTab = nullptr;
        bool hasReward = false;
        for (const auto& tab : m_Tabs) {
            tab->Refresh();
            if (!tab->Vendor() || hasReward)
                continue;
            hasReward = tab->GetClaimableCount() > 0;
            if (!m_OpenTab || hasReward)
                m_OpenTab = tab;
        }
        return eng::finished();
    }
    void OnShow(bool) override
    {
        Refresh();
        m_Quests->ScrollToTop(); // by design: also for who comes back from a page above
    }

    void Open(QuestTabWidget& opened)
    {
        m_OpenTab = &opened;
        Refresh();
        m_Quests->ScrollToTop();
    }

    void OnChanged() { m_IsOutdated = true; } // in the middle of a claim, perhaps
    void OnUpdate(float, bool) override
    {
        if (std::exchange(m_IsOutdated, false))
            Refresh();
    }

    void Refresh()
    {
        for (const auto& tab : m_Tabs) {
            tab->Refresh();
            tab->SetOpen(m_OpenTab == tab);
        }
        const QuestVendor* vendor = m_OpenTab ? m_OpenTab->Vendor() : nullptr;
        if (!vendor)
            return;
        m_QuestBigRewardWidget->SetVendor(*vendor);
        m_TimerGroup->setActive(vendor->GetResetTime() != eng::DateTime::max());
        m_TimerWidget->SetEndTime(vendor->GetResetTime());
        const int chapter = m_OpenTab->GetChapter();
        m_Chapter->SetText(chapter > 0 ? m_ChapterText.GetTranslationFormatted(chapter) : "");
        std::vector<GoalRow> rows;
        for (const Quest* quest : m_OpenTab->GetQuests())
            rows.push_back(DescribeQuest(*quest, Service<IQuestNavigationService>()));
        m_Quests->Show(rows);
        m_ClaimAllGroup->setActive(Service<QuestSystemService>().GetClaimableCount() > 1);
    }

    void OnGo(GoalRowWidget& row) { Service<IQuestNavigationService>().Navigate(*QuestSettingsId(row.Id())); }
    void OnClaim(GoalRowWidget& row)
    {
        Show(Service<QuestSystemService>().ClaimReward(QuestSettingsId(row.Id())), row.RewardPosition());
    }
    void OnClaimAll()
    {
        RewardInfo all;
        for (const auto& tab : m_Tabs)
            if (tab->Vendor())
                ClaimAllOf(*tab, all);
        m_Quests->BeginAnew();
        Show(all, m_ClaimAllButton->object().position());
    }
    /// The quests first: they fill the bar above them.
    void ClaimAllOf(const QuestTabWidget& tab, RewardInfo& all) const
    {
        const auto take = [&all](const std::optional<RewardInfo>& reward) {
            if (reward)
                all.AddMerge(*reward);
        };
        std::vector<QuestSettingsId> quests;
        for (const Quest* quest : tab.GetQuests())
            quests.push_back(quest->SettingsId());
        for (const QuestSettingsId& quest : quests)
            take(Service<QuestSystemService>().ClaimReward(quest));
        for (size_t i = 0; i < tab.Vendor()->Settings().Rewards.size(); ++i)
            take(tab.Vendor()->ClaimBigReward(i));
    }
    void OnClaimBigReward(size_t index)
    {
        Show(m_OpenTab->Vendor()->ClaimBigReward(index), m_QuestBigRewardWidget->object().position());
    }

    void Show(const std::optional<RewardInfo>& reward, eng::Vec3 from)
    {
        if (reward)
            ShowClaimed(Context(), *reward, from, Uncounted::InNotice);
    }
};

} // namespace Corvane
