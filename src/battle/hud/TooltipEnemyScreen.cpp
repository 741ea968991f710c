/*
 * Fills a page about one enemy from its setting and from the player's bestiary progress, and lets
 * the player claim a waiting reward. The enemy arrives as EnemyInfoData at setup and is remembered
 * in m_EnemySettingId, which later calls rely on. Names, texts and defences are set once in
 * ShowEnemy, while UpdateTiers covers whatever a claim can change and so runs again after each
 * one.
 */
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/hud/EnemyDefences.h"
#include "battle/hud/StageInfoEnemyWidget.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "engine/text/PlayerFormat.h"
#include "framework/IContext.h"
#include "inventory/CurrencyFlyoverService.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "quests/bestiary/IBestiaryService.h"
#include "ui/screens/ScreenView.h"
#include "ui/widgets/ProgressBarWidget.h"

namespace Corvane {

/// All that players may know of one kind of enemy, and what it earns to defeat it again and again.
class TooltipEnemyScreen final : public ScreenView, public IInitializeWithContext {
    DESCRIBED(TooltipEnemyScreen, ScreenView)
    FIELD(eng::Handle<eng::Image>, m_Image);
    FIELD(eng::Handle<TextHandler>, m_EnemyName);
    FIELD(eng::Handle<TextHandler>, m_EnemyDescription);
    FIELD(eng::Handle<TextHandler>, m_EnemyAdvice);
    FIELD(eng::Handle<TextHandler>, m_Attributes); // its defences, one in each line
    // A text with a gap for the number, which UpdateTiers fills in; m_TotalKillValue is the label
    // that shows it.
    FIELD(LocalizedTermId, m_TotalKills);
    FIELD(eng::Handle<TextHandler>, m_TotalKillValue);
    FIELD(eng::Handle<eng::Object>, m_RewardsGroup); // until the last reward is taken
    FIELD(LocalizedTermId, m_TierText); // {0}: which reward it will be
    FIELD(eng::Handle<TextHandler>, m_TierValue);
    FIELD(eng::Handle<ItemSlotWidget>, m_RewardSlot);
    FIELD(eng::Handle<ProgressBarWidget>, m_Progress);
    FIELD(eng::Handle<TextHandler>, m_ProgressValue);
    FIELD(eng::Handle<GuiButton>, m_ClaimButton); // while a reward waits, in place of the next one
    FIELD(eng::Handle<GuiButton>, m_CloseButton);

    IBestiaryService* m_BestiaryService = nullptr;
    CurrencyFlyoverService* m_CurrencyFlyoverService = nullptr;
    EnemySettingId m_EnemySettingId;

    void Initialize(IContext& context) override
    {
        m_BestiaryService = context.Services().Require<IBestiaryService>();
        m_CurrencyFlyoverService = context.Services().Require<CurrencyFlyoverService>();
        m_ClaimButton->SetListener({this, &TooltipEnemyScreen::OnClaim});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        // Without this data the page is left as it was.
        if (const auto* data = dataDelivery.Get<EnemyInfoData>())
            ShowEnemy(data->Enemy);
        return eng::finished();
    }

    void ShowEnemy(const EnemySettingId& enemy)
    {
        m_EnemySettingId = enemy;
        m_EnemyName->SetText(enemy->EnemyName.GetTranslation());
        m_EnemyDescription->SetText(enemy->EnemyDescription.GetTranslation());
        m_EnemyAdvice->SetText(enemy->EnemyAdvice.GetTranslation());
        eng::detach(LoadSprite(m_Image, enemy->MainIcon));
        m_Attributes->SetText(DescribeDefences(*enemy, "\n"));
        UpdateTiers();
    }

    void UpdateTiers()
    {
        const IBestiaryService::Progress progress = m_BestiaryService->GetProgress(m_EnemySettingId);
        m_TotalKillValue->SetText(
            m_TotalKills.GetTranslationFormatted(eng::countForPlayer(progress.TotalKills)));
        // The list may be missing as well as empty, and both mean that there is no reward to show.
        const bool hasTier = progress.Rewards && !progress.Rewards->empty();
        m_RewardsGroup->setActive(hasTier);
        // Exactly one of the two buttons is visible: while a reward waits, claiming takes the
        // place of closing.
        m_ClaimButton->object().setActive(progress.HasReward);
        m_CloseButton->object().setActive(!progress.HasReward);
        m_TierValue->SetText(hasTier ? m_TierText.GetTranslationFormatted(progress.Tier) : "");
        // The slot and the bar keep their old content, which doesn't show because their group was
        // hidden above. Going on would read the last element of a list that may not be there.
        if (!hasTier)
            return;
        // The slot shows one reward, the last in the list.
        m_RewardSlot->SetItem(progress.Rewards->back());
        // The bar runs from 0 to the goal: 30 kills with a goal of 40 fill three quarters of it.
        m_Progress->SetProgress(
            0, static_cast<float>(progress.Goal), static_cast<float>(progress.TotalKills));
        m_ProgressValue->SetText(
            eng::countForPlayer(progress.TowardsGoal()) + " / " + eng::countForPlayer(progress.Goal));
    }

    void OnClaim()
    {
        // When the service gives nothing, no reward flies. The flight starts at the slot while it
        // still shows the claimed reward, so it has to come before the update.
        if (const auto reward = m_BestiaryService->ClaimReward(m_EnemySettingId))
            m_CurrencyFlyoverService->Gain(*reward, m_RewardSlot->object().position());
        // Reads the progress anew even after a claim that gave nothing. If another reward is
        // waiting, the claim button stays; otherwise the close button returns.
        UpdateTiers();
    }
};

} // namespace Corvane
