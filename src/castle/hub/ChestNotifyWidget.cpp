#include "abilities/loot/ChestSetting.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "castle/hub/StoryActScrollViewWidget.h"
#include "core/ui/ImageExtensions.h"
#include "engine/tasks/Wait.h"
#include "framework/IContext.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

/// Leads to the reward of an act with all of its stars, or goes back to a stage whose chests the player has
/// left closed, opens them there, and leads on again.
class ChestNotifyWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(ChestNotifyWidget, ScreenWidget)
    FIELD(eng::Handle<StoryActScrollViewWidget>, m_ActScrollViewWidget);
    FIELD(eng::Handle<GuiButton>, m_GuiButton);
    FIELD(eng::Handle<eng::Image>, m_ChestImage);
    FIELD(eng::AssetAddress, m_ActChest); // shown for the reward of an act
    FIELD(eng::Handle<eng::Label>, m_Label); // what a tap does
    StoryActSettingId m_Act; // whose reward waits; none: the chest of a stage does
    StageSettingId m_Next; // whose chests the button opens
    StageSettingId m_Opened; // where the player was led
    eng::Guid m_CameFrom{}; // act or stage; none unless he was led to a chest

    void Initialize(IContext&) override
    {
        m_GuiButton->SetListener({this, &ChestNotifyWidget::OnChestButton});
        m_ActScrollViewWidget->Changed.add({this, &ChestNotifyWidget::UpdateData});
    }

    void OnShow(bool) override
    {
        if (!m_CameFrom.isEmpty() && FindChest() != m_Opened)
            m_ActScrollViewWidget->ScrollTo(std::exchange(m_CameFrom, {}));
    }

    StageDifficulty Difficulty() const { return Service<CastleService>().GetSelectedDifficulty(); }
    std::optional<StageChest> FindUncollected() const
    {
        return Service<StageRewards>().FindUncollectedReward(Difficulty());
    }
    StageSettingId FindChest() const
    {
        const std::optional<StageChest> chest = FindUncollected();
        return chest ? chest->Stage : StageSettingId();
    }

    void UpdateData()
    {
        m_Act = Service<StoryActs>().FindActWithReward(Difficulty());
        if (!m_Act.IsEmpty()) {
            m_GuiButton->object().setActive(true);
            m_Label->setTerm("QUESTS_CLAIM");
            eng::detach(LoadSprite(m_ChestImage, m_ActChest));
            return;
        }
        const std::optional<StageChest> chest = FindUncollected();
        const StoryActPair selected = m_ActScrollViewWidget->SelectedPair();
        const bool isElsewhere = chest
            && !(selected.IsActShown() ? selected.StoryActSettingId
                        == Service<StoryActs>().GetActFromStage(chest->Stage, Difficulty())
                                       : selected.StageSettingId == chest->Stage);
        m_GuiButton->object().setActive(isElsewhere);
        if (!isElsewhere)
            return;
        m_Next = chest->Stage;
        m_Label->setTerm("HUB_OPEN");
        eng::detach(LoadSprite(
            m_ChestImage, StageRewards::GetStageClearRewardChest(chest->Stage, chest->Type)->MainIcon));
    }

    void OnChestButton()
    {
        if (!m_Act.IsEmpty()) {
            Service<StoryActs>().OpenStoryActBook(m_Act);
            return;
        }
        const StoryActPair selected = m_ActScrollViewWidget->SelectedPair();
        m_CameFrom = selected.IsActShown() ? selected.StoryActSettingId.GetGuid()
                                           : selected.StageSettingId.GetGuid();
        m_Opened = m_Next;
        m_ActScrollViewWidget->Unfold(m_Opened);
        m_ActScrollViewWidget->ScrollTo(m_Opened.GetGuid());
        eng::detach(OpenThere());
    }

    eng::Task<> OpenThere()
    {
        const eng::Handle<ChestNotifyWidget> self(this);
        co_await eng::until([self] { return !self || !self->m_ActScrollViewWidget->IsScrolling(); });
        if (!self)
            co_return;
        if (!isRunning() || Service<ISceneryService>().IsProcessRunning()) { // he has gone to another page
            m_CameFrom = {};
            co_return;
        }
        const std::optional<StageChest> chest = FindUncollected();
        if (!chest || chest->Stage != m_Opened)
            co_return; // the player was quicker
        if (chest->Type == StageClearRewardType::Fourth)
            Service<StageRewards>().CollectStageReward(chest->Stage, chest->Type);
        else
            Service<StageRewards>().CollectAllStageReward(chest->Stage);
    }
};

} // namespace Corvane
