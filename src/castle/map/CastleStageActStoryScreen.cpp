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

/// The story of an act, and the reward for all of its stars.
class CastleStageActStoryScreen final : public ScreenView, public IInitializeWithContext {
    DESCRIBED(CastleStageActStoryScreen, ScreenView)
    FIELD(eng::Handle<eng::Image>, m_ActImage);
    FIELD(eng::Handle<TextHandler>, m_ActNumber);
    FIELD(eng::Handle<TextHandler>, m_ActName);
    FIELD(eng::Handle<TextHandler>, m_ActStars);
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

    void ClaimActReward()
    {
        Service<StageRewards>().ClaimActReward(m_StoryActSettingId);
        OnShow(true);
    }
};

} // namespace Corvane
