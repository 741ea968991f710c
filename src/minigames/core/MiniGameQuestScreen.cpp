#include "events/eventery/EventData.h"
#include "minigames/core/MiniGameBaseSettings.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "quests/screens/GoalListWidget.h"
#include "quests/screens/QuestRow.h"
#include "quests/system/QuestSystemService.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// What earns tickets for a minigame.
class MinigameQuestScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(MinigameQuestScreen, SimpleScreen)
    FIELD(eng::Handle<GoalListWidget>, m_Quests);
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget); // until there are new ones
    QuestSystemVendorSettingId m_Vendor;

    void Initialize(IContext&) override
    {
        m_Quests->ClaimClicked.add({this, &MinigameQuestScreen::OnClaim});
        m_Quests->GoClicked.add({this, &MinigameQuestScreen::OnGo});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_Vendor = dynamic_cast<const MiniGameBaseSettings&>(*dataDelivery.Require<EventData>()->Event)
                       .m_QuestSystemVendorSettingId;
        return eng::finished();
    }
    void OnShow(bool) override
    {
        Follow(Service<QuestSystemService>().Changed, {this, &MinigameQuestScreen::Refresh});
        m_Quests->ScrollToTop();
    }
    void Refresh()
    {
        const QuestVendor& vendor = Service<QuestSystemService>().GetVendor(m_Vendor);
        m_TimerWidget->SetEndTime(vendor.GetResetTime());
        std::vector<GoalRow> rows;
        for (const Quest* quest : vendor.GetQuests())
            rows.push_back(DescribeQuest(*quest, Service<IQuestNavigationService>()));
        m_Quests->Show(rows);
    }

    void OnClaim(GoalRowWidget& row)
    {
        const auto reward = Service<QuestSystemService>().ClaimReward(QuestSettingsId(row.Id()));
        if (reward && !reward->Rewards.empty())
            Service<IFlyOverManager>().Hint(eng::format(
                "+{0} {1}", reward->Rewards.front().Count, reward->Rewards.front().Sid->GetItemName()));
    }
    void OnGo(GoalRowWidget& row) { Service<IQuestNavigationService>().Navigate(*QuestSettingsId(row.Id())); }
};

} // namespace Corvane
