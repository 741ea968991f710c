#include "battle/GameplayCommonSetting.h"
#include "battle/agents/enemies/BaseEnemySetting.h"
#include "battle/hud/StageInfoEnemyWidget.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "castle/campaign/CastleService.h"
#include "castle/campaign/StageInfoData.h"
#include "castle/campaign/StageRewards.h"
#include "castle/campaign/StageStrength.h"
#include "core/ui/TextHandler.h"
#include "engine/render/Palette.h"
#include "engine/text/PlayerFormat.h"
#include "engine/ui/Toggle.h"
#include "framework/IContext.h"
#include "inventory/widgets/ItemSlotWidget.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/ScreenView.h"

namespace Corvane {

/// What waits in a stage: who comes, how strong they are, and what can be won.
class StageInfoScreen final : public ScreenView, public IInitializeWithContext {
    DESCRIBED(StageInfoScreen, ScreenView)
    FIELD(eng::Handle<TextHandler>, m_StageName);
    FIELD(eng::Handle<TextHandler>, m_StageLocationName);
    FIELD(eng::Handle<eng::Object>, m_EnemiesContent);
    FIELD(eng::Handle<StageInfoEnemyWidget>, m_EnemyWidget);
    FIELD(eng::Handle<eng::Object>, m_DropsContent);
    FIELD(eng::Handle<ItemSlotWidget>, m_SimpleRewardSlotTemplate);
    FIELD(eng::Handle<TextHandler>, m_EnemyAttack);
    FIELD(LocalizedTermId, m_AttackText); // {0}: how many times as strong as in the first stage
    FIELD(eng::Handle<TextHandler>, m_EnemyHealth);
    FIELD(LocalizedTermId, m_HealthText); // the same
    FIELD(eng::Handle<eng::Object>, m_AskedGroup); // only where a weapon can be too weak
    FIELD(int, m_AskingStage) = 1; // the first normal one: those before are mostly won with less
    FIELD(eng::Handle<TextHandler>, m_DamageAsked);
    FIELD(LocalizedTermId, m_DamageAskedText); // {0}: a second, {1}: what the player's weapon does
    FIELD(double, m_WeaponShare) = 1; // of all damage, where the stage is an even fight
    FIELD(eng::Handle<TextHandler>, m_DefenseTime); // the longest run so far
    FIELD(eng::Handle<eng::Object>, m_DefenseTimeIcon);
    FIELD(eng::Handle<eng::Object>, m_TabPanel); // of the difficulties, where both are to be told
    FIELD(eng::Handle<eng::Toggle>, m_NormalTab); // one group with the other
    FIELD(eng::Handle<eng::Toggle>, m_HardTab);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_NormalStars); // what each asks for and brings
    FIELD(eng::Handle<eng::Object>, m_HardStar);
    const GameplayCommonSetting* m_GameplayCommonSetting = nullptr;
    StageSettingId m_Stage;

    void Initialize(IContext& context) override
    {
        m_GameplayCommonSetting = context.Settings().Require<GameplayCommonSetting>();
        m_HardTab->changed.add({this, &StageInfoScreen::OnHardTab});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* data = dataDelivery.Get<StageInfoData>();
        const CastleSettingId& castle = Service<CastleService>().GetMainCastleId();
        const StageDifficulty difficulty = Service<CastleService>().GetSelectedDifficulty();
        m_Stage = data ? data->StageSettingId : Service<CastleService>().GetLastPlayed(castle, difficulty);
        if (m_Stage.IsEmpty())
            m_Stage = Service<CastleService>().GetLastUnlockedStageId(castle, difficulty);
        m_TabPanel->setActive(data && data->ShowDifficultyTabs);
        (difficulty == StageDifficulty::Epic ? m_HardTab : m_NormalTab)->setSilently(true);
        Show(difficulty);
        return eng::finished();
    }

    void Show(StageDifficulty difficulty) // its drops and enemies
    {
        for (const eng::Handle<eng::Object>& star : m_NormalStars)
            star->setActive(difficulty == StageDifficulty::Common);
        m_HardStar->setActive(difficulty == StageDifficulty::Epic);
        m_StageName->SetText(Service<CastleService>().GetStageName(m_Stage));
        m_StageLocationName->SetText(m_Stage->LocationName.GetTranslation());
        const std::string longestRun = Service<CastleService>().GetStageCompletionTime(m_Stage);
        m_DefenseTimeIcon->setActive(!longestRun.empty());
        m_DefenseTime->SetText(longestRun);

        const std::vector<EnemySettingId> enemies = m_Stage->GetUniqueEnemiesForUI();
        size_t i = 0;
        for (StageInfoEnemyWidget* tile :
            PopulateChildWidgets(*m_EnemiesContent, *m_EnemyWidget, enemies.size(), Widgets(), Surplus::Hide))
            tile->SetEnemy(enemies[i++]);
        const RewardPreview drops = Service<StageRewards>().GetRewards(m_Stage, difficulty);
        i = 0;
        for (ItemSlotWidget* slot : PopulateChildWidgets(
                 *m_DropsContent, *m_SimpleRewardSlotTemplate, drops.size(), Widgets(), Surplus::Hide)) {
            slot->SetPreview(drops[i++]);
        }
        m_EnemyHealth->SetText(m_HealthText.GetTranslationFormatted(
            HowManyTimes(difficulty, m_GameplayCommonSetting->EnemyHealthAttributeId)));
        m_EnemyAttack->SetText(m_AttackText.GetTranslationFormatted(
            HowManyTimes(difficulty, m_GameplayCommonSetting->EnemyAttackAttributeId)));
        ShowDamageAsked(difficulty);
    }

    void ShowDamageAsked(StageDifficulty difficulty)
    {
        const bool asks = difficulty == StageDifficulty::Epic
            || Service<CastleService>().GetStageNumber(m_Stage) >= m_AskingStage;
        m_AskedGroup->setActive(asks);
        if (!asks)
            return;
        const int64_t asked = eng::nearest(m_WeaponShare * GetDamageAsked(Context(), m_Stage, difficulty));
        const int64_t has = eng::nearest(Service<IUpgradeAdvisor>().GetWeaponDamage());
        const std::string text = m_DamageAskedText.GetTranslationFormatted(
            FlyOverDamageFormatter::Format(asked), FlyOverDamageFormatter::Format(has));
        m_DamageAsked->SetText(text, eng::paletteColour(has < asked ? "coral-dark" : "leaf-dark"));
    }

    /// As strong as their kind in the first stage. "×36" tells more than "+3450%".
    std::string HowManyTimes(StageDifficulty difficulty, const AttributeSettingId& attribute) const
    {
        const auto power = [&](const StageSettingId& stage, StageDifficulty at) {
            const ItemAttributes all = Service<CastleService>().CalculateAttributes(stage, at).Attributes;
            const auto bonus = std::ranges::find(all, attribute, &ItemAttribute::Sid);
            return bonus == all.end() ? 1 : 1 + attribute->GetDisplayPower(bonus->V);
        };
        const StageSettingId& first = Service<CastleService>().GetMainCastleId()->Stages.front();
        const double times = power(m_Stage, difficulty) / power(first, StageDifficulty::Common);
        return eng::formatForPlayer(times < 10 ? "×{0:0.#}" : "×{0:0}", times);
    }

    void OnHardTab(bool isHard) { Show(isHard ? StageDifficulty::Epic : StageDifficulty::Common); }
};

} // namespace Corvane
