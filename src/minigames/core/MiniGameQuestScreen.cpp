/*
 * Lists the quests of one vendor, which the minigame's settings name, and handles claiming and
 * going to them. SetUp must store the vendor before OnShow follows the quest service, because
 * Refresh reads it. A row's id is the quest's settings id, so both click handlers get the quest
 * from the row alone.
 */
#include "abilities/loot/ClaimedReward.h"
#include "minigames/core/MiniGamePageScreen.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "quests/screens/GoalListWidget.h"
#include "quests/screens/QuestRow.h"
#include "quests/system/QuestSystemService.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// What earns tickets for a minigame.
class MinigameQuestScreen final : public MiniGamePageScreen, public IInitializeWithContext {
    DESCRIBED(MinigameQuestScreen, MiniGamePageScreen)
    FIELD(eng::Handle<GoalListWidget>, m_Quests);
    FIELD(eng::Handle<TimerWidget>, m_TimerWidget); // until there are new ones, or the game is over
    QuestSystemVendorSettingId m_Vendor;

    void Initialize(IContext&) override
    {
        m_Quests->ClaimClicked.add({this, &MinigameQuestScreen::OnClaim});
        m_Quests->GoClicked.add({this, &MinigameQuestScreen::OnGo});
    }
    eng::Task<> SetUp(const MiniGameBaseSettings& game) override
    {
        m_Vendor = game.m_QuestSystemVendorSettingId;
        return eng::finished();
    }
    void OnShow(bool) override
    {
        Follow(Service<QuestSystemService>().Changed, {this, &MinigameQuestScreen::Refresh});
    }
    void Refresh()
    {
        const BaseMiniGameBehaviour* game = Game();
        if (!game)
            return;
        const QuestVendor& vendor = Service<QuestSystemService>().GetVendor(m_Vendor);
        // The earlier of the two counts: with new quests in five hours and three hours of the game
        // left, it runs for three.
        m_TimerWidget->SetEndTime(std::min(vendor.GetResetTime(), game->GetEndDateLocal()));
        std::vector<GoalRow> rows;
        for (const Quest* quest : vendor.GetQuests())
            rows.push_back(DescribeQuest(*quest, Service<IQuestNavigationService>()));
        m_Quests->Show(rows);
    }

    void OnClaim(GoalRowWidget& row)
    {
        // Without a reward nothing is shown. The list isn't redrawn here; that is left to Refresh,
        // through the Changed subscription.
        if (const auto reward = Service<QuestSystemService>().ClaimReward(QuestSettingsId(row.Id())))
            ShowClaimed(Context(), *reward, row.RewardPosition(), Uncounted::InNotice);
    }
    void OnGo(GoalRowWidget& row) { Service<IQuestNavigationService>().Navigate(*QuestSettingsId(row.Id())); }
};

} // namespace Corvane
