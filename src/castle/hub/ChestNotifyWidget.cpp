#include "abilities/loot/ChestSetting.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "castle/hub/StoryActScrollViewWidget.h"
#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"

namespace Corvane {

/// Leads to the reward of an act with all of its stars, or opens the chests that the player has left closed
/// in other stages.
class ChestNotifyWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(ChestNotifyWidget, ScreenWidget)
    FIELD(eng::Handle<StoryActScrollViewWidget>, m_ActScrollViewWidget);
    FIELD(eng::Handle<GuiButton>, m_GuiButton);
    FIELD(eng::Handle<eng::Image>, m_ChestImage);
    FIELD(eng::AssetAddress, m_ActChest); // shown for the reward of an act
    FIELD(eng::Handle<eng::Label>, m_Label); // what a tap does
    StoryActSettingId m_Act; // whose reward waits; none: the chest of a stage does

    void Initialize(IContext&) override
    {
        m_GuiButton->SetListener({this, &ChestNotifyWidget::OnChestButton});
        m_ActScrollViewWidget->Changed.add({this, &ChestNotifyWidget::UpdateData});
    }

    StageDifficulty Difficulty() const { return Service<CastleService>().GetSelectedDifficulty(); }

    void UpdateData()
    {
        m_Act = Service<StoryActs>().FindActWithReward(Difficulty());
        if (!m_Act.IsEmpty()) {
            m_GuiButton->object().setActive(true);
            m_Label->setTerm("QUESTS_CLAIM");
            eng::detach(LoadSprite(m_ChestImage, m_ActChest));
            return;
        }
        const std::optional<StageChest> chest = Service<StageRewards>().FindUncollectedReward(Difficulty());
        const StoryActPair selected = m_ActScrollViewWidget->SelectedPair();
        const bool isElsewhere = chest
            && !(selected.IsActShown() ? selected.StoryActSettingId
                        == Service<StoryActs>().GetActFromStage(chest->Stage, Difficulty())
                                       : selected.StageSettingId == chest->Stage);
        m_GuiButton->object().setActive(isElsewhere);
        if (!isElsewhere)
            return;
        m_Label->setTerm("HUB_OPEN_ALL");
        eng::detach(LoadSprite(
            m_ChestImage, StageRewards::GetStageClearRewardChest(chest->Stage, chest->Type)->MainIcon));
    }

    void OnChestButton()
    {
        if (m_Act.IsEmpty())
            Service<StageRewards>().CollectAllStageRewards(Difficulty());
        else
            Service<StoryActs>().OpenStoryActBook(m_Act);
    }
};

} // namespace Corvane
