#include "abilities/loot/ClaimedReward.h"
#include "ads/IAnalyticGameService.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "engine/text/Texts.h"
#include "quests/navigation/IQuestNavigationService.h"
#include "quests/system/QuestSystemService.h"
#include "ui/screens/ScreenWidget.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// The next goal: leads there, and gives the reward once it's done. The newest chapter's come before what the
/// player has left undone in older ones.
class TutorialQuestWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(TutorialQuestWidget, ScreenWidget)
    FIELD(std::vector<QuestSystemVendorSettingId>, m_Vendors); // whose quests come one after the other
    FIELD(eng::Handle<eng::Object>, m_Content); // hidden when there is nothing left to do
    FIELD(eng::Handle<GuiButton>, m_Button);
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Description);
    FIELD(eng::Handle<TextHandler>, m_ProgressText); // only for what takes several times
    FIELD(eng::Handle<eng::Object>, m_ActiveGroup);
    FIELD(eng::Handle<eng::Object>, m_ClaimGroup); // instead of it, once the reward waits
    QuestSettingsId m_Quest;
    int m_QuestNumber = 0; // in its group, from 1

    void Initialize(IContext&) override { m_Button->SetListener({this, &TutorialQuestWidget::OnClick}); }
    void OnShow(bool) override
    {
        Follow(Service<QuestSystemService>().Changed, {this, &TutorialQuestWidget::UpdateWidget});
        Follow(eng::Texts::current().languageChanged, {this, &TutorialQuestWidget::UpdateWidget});
    }

    void UpdateWidget()
    {
        const std::vector<const Quest*> quests = Service<QuestSystemService>().GetQuests(m_Vendors);
        auto next = std::ranges::find(quests, QuestStatus::Done, &Quest::Status);
        if (next == quests.end())
            next = std::ranges::find(quests, QuestStatus::Ready, &Quest::Status);
        const bool isAny = next != quests.end() && !(*next)->Goals().empty();
        m_Content->setActive(isAny);
        if (!isAny)
            return;
        const Quest& quest = **next;
        const GoalData& goal = quest.Goals().front();
        m_Quest = quest.SettingsId();
        const auto& group = quest.GroupId()->GetAllSettingIds();
        m_QuestNumber = static_cast<int>(std::ranges::find(group, m_Quest) - group.begin()) + 1;
        eng::detach(LoadSprite(m_Icon, m_Quest->Icon));
        m_Description->SetText(quest.SettingsOf(goal)->GetDescription(goal.Target));
        m_ProgressText->SetText(
            goal.Target > 1 ? std::to_string(goal.Count) + "/" + std::to_string(goal.Target) : "");
        m_ActiveGroup->setActive(quest.Status() == QuestStatus::Ready);
        m_ClaimGroup->setActive(quest.Status() == QuestStatus::Done);
    }

    void OnClick()
    {
        const QuestSettingsId quest = m_Quest; // the claim shows the next one
        const int number = m_QuestNumber;
        if (const std::optional<RewardInfo> reward = Service<QuestSystemService>().ClaimReward(quest)) {
            GuiButton::Rest(); // a second tap would lead away to the next one
            Service<IAnalyticGameService>().MiniQuestClaimed(quest->GetName(), number);
            ShowClaimed(Context(), *reward, m_Button->object().position(), Uncounted::InNotice);
        } else
            Service<IQuestNavigationService>().Navigate(*quest);
    }
};

} // namespace Corvane
