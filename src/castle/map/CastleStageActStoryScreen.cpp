#include "abilities/loot/ChestSetting.h"
#include "castle/campaign/CampaignList.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StoryActs.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/ScreenView.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// How many chests of a kind the stages of an act have given, and how many of these are still closed.
class ActChestTally final : public eng::Component {
    DESCRIBED(ActChestTally, eng::Component)
    FIELD(eng::Handle<eng::Image>, m_Chest);
    FIELD(eng::Handle<TextHandler>, m_Won);
    FIELD(eng::Handle<eng::Object>, m_ClosedGroup);
    FIELD(eng::Handle<TextHandler>, m_Closed);

public:
    void Show(const StageRewards& rewards, const StoryActSettingId& act, StageClearRewardType kind)
    {
        eng::detach(
            LoadSprite(m_Chest, StageRewards::GetStageClearRewardChest(act->Stages.front(), kind)->MainIcon));
        m_Won->SetText(std::to_string(rewards.GetNumberOfEarnedRewards(act, kind)) + "/"
            + std::to_string(act->Stages.size()));
        const int closed = rewards.GetNumberOfUncollectedRewards(act, kind);
        m_ClosedGroup->setActive(closed > 0);
        m_Closed->SetText(std::to_string(closed));
    }
};

/// The story of an act, and the reward for all of its stars.
class CastleStageActStoryScreen final : public ScreenView, public IInitializeWithContext {
    DESCRIBED(CastleStageActStoryScreen, ScreenView)
    FIELD(eng::Handle<eng::Image>, m_ActImage);
    FIELD(eng::Handle<TextHandler>, m_ActNumber);
    FIELD(eng::Handle<TextHandler>, m_ActName);
    FIELD(eng::Handle<TextHandler>, m_ActStars);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_ToWin); // chests and reward; an announced act has neither
    FIELD(eng::Handle<eng::Object>, m_ChestsContent);
    FIELD(eng::Handle<ActChestTally>, m_Chests); // of the first kind
    FIELD(eng::Handle<TextHandler>, m_ActDescription);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<ItemSlotWidget>, m_RewardSlotTemplate);
    FIELD(eng::Handle<GuiButton>, m_ClaimRewardsButton);
    FIELD(eng::Handle<eng::Object>, m_ClaimedGroup);
    FIELD(eng::Handle<eng::Group>, m_RewardsCanvasGroup); // pales once they are claimed
    StoryActSettingId m_StoryActSettingId;

    void Initialize(IContext&) override
    {
        m_ClaimRewardsButton->SetListener({this, &CastleStageActStoryScreen::ClaimActReward});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        if (const auto* data = dataDelivery.Get<StoryActScreenData>())
            m_StoryActSettingId = data->StoryActSettingId;
        return eng::finished();
    }

    void OnShow(bool) override
    {
        const StoryActSettingId& act = m_StoryActSettingId;
        const auto& acts = Service<StoryActs>();
        eng::detach(LoadSprite(m_ActImage, act->WideImage));
        m_ActNumber->SetText(act->GetStoryActNumber());
        m_ActName->SetText(act->GetStoryActName());
        m_ActStars->SetText(act->GetActStars(acts.GetStarsFromAct(act)));
        m_ActDescription->SetText(act->GetActDescription());
        for (const eng::Handle<eng::Object>& part : m_ToWin)
            part->setActive(!act->IsComingSoon);
        if (act->IsComingSoon)
            return;
        ShowChests();
        size_t i = 0;
        for (ItemSlotWidget* slot : PopulateChildWidgets(
                 *m_Content, *m_RewardSlotTemplate, act->Rewards.size(), Widgets(), Surplus::Hide))
            slot->SetItem(act->Rewards[i++]);
        const bool isClaimed = acts.IsActRewardClaimed(act);
        m_RewardsCanvasGroup->setAlpha(isClaimed ? 0.5f : 1);
        m_ClaimedGroup->setActive(isClaimed);
        m_ClaimRewardsButton->object().setActive(!isClaimed);
        m_ClaimRewardsButton->setInteractable(acts.CanCollectActReward(act));
    }

    void ShowChests()
    {
        const StoryActSettingId& act = m_StoryActSettingId;
        const bool isHard = Service<StoryActs>().DifficultyOf(act) == StageDifficulty::Epic;
        const std::vector<StageClearRewardType> kinds = isHard
            ? std::vector{StageClearRewardType::Fourth}
            : std::vector(CommonChests.begin(), CommonChests.end());
        size_t i = 0;
        for (ActChestTally* chests :
            PopulateChildWidgets(*m_ChestsContent, *m_Chests, kinds.size(), Widgets(), Surplus::Hide))
            chests->Show(Service<StageRewards>(), act, kinds[i++]);
    }

    void ClaimActReward()
    {
        Service<StageRewards>().ClaimActReward(m_StoryActSettingId);
        OnShow(true);
    }
};

} // namespace Corvane
