#include "abilities/loot/ChestSetting.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "castle/hub/StoryActScrollViewWidget.h"
#include "core/ui/ImageExtensions.h"
#include "engine/tasks/Wait.h"
#include "framework/IContext.h"
#include "ui/sceneries/IInputBlockingService.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {

/// Opens the chests of the stage in the middle. Then it leads to the reward of an act with all of its stars,
/// or goes back to a stage whose chests the player has left closed, opens them there, and leads on again.
/// Chests of the other difficulty open where he is: the hub goes on with the hard stages by itself, and what
/// waits at the normal ones would be forgotten.
class ChestNotifyWidget final : public ScreenWidget, public IInitializeWithContext {
    DESCRIBED(ChestNotifyWidget, ScreenWidget)
    FIELD(eng::Handle<StoryActScrollViewWidget>, m_ActScrollViewWidget);
    FIELD(eng::Handle<GuiButton>, m_GuiButton);
    FIELD(eng::Handle<eng::Image>, m_ChestImage);
    FIELD(eng::AssetAddress, m_ActChest); // shown for the reward of an act
    FIELD(eng::Handle<eng::Label>, m_Label); // what a tap does
    StoryActSettingId m_Act; // whose reward waits; none: the chest of a stage does
    StageChest m_Next; // the button opens this one, and all others of its stage
    StageSettingId m_Opened; // where the player was led
    eng::Guid m_CameFrom{}; // act or stage; none unless he was led to a chest

    void Initialize(IContext&) override
    {
        m_GuiButton->SetListener({this, &ChestNotifyWidget::OnChestButton});
        m_ActScrollViewWidget->Changed.add({this, &ChestNotifyWidget::UpdateData});
    }

    void OnShow(bool) override
    {
        if (!m_CameFrom.isEmpty() && !Service<StageRewards>().HasUncollectedReward(m_Opened, Difficulty()))
            m_ActScrollViewWidget->ScrollTo(std::exchange(m_CameFrom, {}));
    }

    StageDifficulty Difficulty() const { return Service<CastleService>().GetSelectedDifficulty(); }
    StageDifficulty OtherDifficulty() const
    {
        return Difficulty() == StageDifficulty::Epic ? StageDifficulty::Common : StageDifficulty::Epic;
    }
    static StageDifficulty DifficultyOf(const StageChest& chest)
    {
        return chest.Type == StageClearRewardType::Fourth ? StageDifficulty::Epic : StageDifficulty::Common;
    }
    std::optional<StageChest> FindElsewhere() const
    {
        const std::optional<StageChest> listed = Service<StageRewards>().FindUncollectedReward(Difficulty());
        return listed ? listed : Service<StageRewards>().FindUncollectedReward(OtherDifficulty());
    }
    bool IsInFoldedAct(const StageChest& chest) const // in the middle, which has buttons of its own
    {
        const StoryActPair& selected = m_ActScrollViewWidget->SelectedPair();
        return selected.IsActShown() && DifficultyOf(chest) == Difficulty()
            && selected.StoryActSettingId == Service<StoryActs>().GetActFromStage(chest.Stage, Difficulty());
    }
    StoryActSettingId FindAct() const
    {
        const StoryActSettingId listed = Service<StoryActs>().FindActWithReward(Difficulty());
        return listed.IsEmpty() ? Service<StoryActs>().FindActWithReward(OtherDifficulty()) : listed;
    }

    void UpdateData()
    {
        const StoryActPair& selected = m_ActScrollViewWidget->SelectedPair();
        std::optional<StageChest> chest;
        if (!selected.IsActShown())
            chest = Service<StageRewards>().FindUncollectedReward(selected.StageSettingId, Difficulty());
        m_Act = chest ? StoryActSettingId() : FindAct();
        if (!m_Act.IsEmpty()) {
            m_GuiButton->object().setActive(true);
            m_Label->setTerm("QUESTS_CLAIM");
            eng::detach(LoadSprite(m_ChestImage, m_ActChest));
            return;
        }
        if (!chest)
            chest = FindElsewhere();
        const bool isShown = chest && !IsInFoldedAct(*chest);
        m_GuiButton->object().setActive(isShown);
        if (!isShown)
            return;
        m_Next = *chest;
        m_Label->setTerm("HUB_OPEN");
        eng::detach(LoadSprite(
            m_ChestImage, StageRewards::GetStageClearRewardChest(chest->Stage, chest->Type)->MainIcon));
    }

    void OnChestButton()
    {
        if (!m_Act.IsEmpty())
            return Service<StoryActs>().OpenStoryActBook(m_Act);
        const StoryActPair selected = m_ActScrollViewWidget->SelectedPair();
        if (m_Next.Stage == selected.StageSettingId || DifficultyOf(m_Next) != Difficulty())
            return Open(m_Next.Stage, DifficultyOf(m_Next));
        m_CameFrom = selected.IsActShown() ? selected.StoryActSettingId.GetGuid()
                                           : selected.StageSettingId.GetGuid();
        m_Opened = m_Next.Stage;
        m_ActScrollViewWidget->Unfold(m_Opened);
        m_ActScrollViewWidget->ScrollTo(m_Opened.GetGuid());
        eng::detach(OpenThere());
    }

    eng::Task<> OpenThere()
    {
        const eng::Handle<ChestNotifyWidget> self(this);
        const eng::Subscription input = Service<IInputBlockingService>().Block(); // or "Battle" begins there
        co_await eng::until([self] { return !self || !self->m_ActScrollViewWidget->IsScrolling(); });
        if (!self)
            co_return;
        if (!isRunning() || Service<ISceneryService>().IsProcessRunning()) { // another page has come
            m_CameFrom = {};
            co_return;
        }
        Open(m_Opened, Difficulty());
    }

    void Open(const StageSettingId& stage, StageDifficulty difficulty) const
    {
        if (difficulty == StageDifficulty::Epic)
            Service<StageRewards>().CollectStageReward(stage, StageClearRewardType::Fourth);
        else
            Service<StageRewards>().CollectAllStageReward(stage);
    }
};

} // namespace Corvane
