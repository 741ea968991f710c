#include "abilities/attributes/ElementWidget.h"
#include "abilities/loot/ClaimedReward.h"
#include "castle/campaign/CampaignMessages.h"
#include "castle/hub/CastleShowcase.h"
#include "castle/wall/CastleSkillService.h"
#include "castle/wall/CastleSkinService.h"
#include "castle/wall/CastleSkinSetting.h"
#include "castle/wall/SkillWidget.h"
#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"
#include "ui/widgets/ProgressBarWidget.h"
#include "ui/widgets/Slam.h"
#include "ui/widgets/TimerWidget.h"

namespace Corvane {

/// One store of the castle's income. Hidden until the castle makes something for it, or will from its next
/// level on.
class CastleResourceWidget final : public ScreenWidget {
    DESCRIBED(CastleResourceWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_ResourceIcon);
    FIELD(eng::Handle<TextHandler>, m_CurrentRate);
    FIELD(LocalizedTermId, m_CurrentRateText); // {0}: an hour
    FIELD(eng::Handle<TextHandler>, m_NextRate); // what the castle's next level adds
    FIELD(eng::Handle<TextHandler>, m_ProgressBarText);
    FIELD(eng::Handle<ProgressBarWidget>, m_ProgressBarWidget);

public:
    void SetResourceData(const CastleResourceWidgetData& data)
    {
        object().setActive(data.CurrentRate > 0 || data.NextRate > 0);
        eng::detach(LoadSprite(m_ResourceIcon, data.Icon));
        m_CurrentRate->SetText(m_CurrentRateText.GetTranslationFormatted(data.CurrentRate));
        m_NextRate->SetText(data.NextRate > 0 ? "+" + std::to_string(data.NextRate) : "");
        m_ProgressBarWidget->object().setActive(data.MaxCapacity > 0);
        m_ProgressBarText->SetText(std::to_string(data.Filled) + "/" + std::to_string(data.MaxCapacity));
        m_ProgressBarWidget->SetProgress(data.MaxCapacity > 0
                ? static_cast<float>(data.Filled) / static_cast<float>(data.MaxCapacity)
                : 0);
    }
};

/// Shows what the castle has made by itself, hands it over, and lets the player raise the castle.
class UpgradeCastleScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(UpgradeCastleScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_CastleName);
    FIELD(eng::Handle<TextHandler>, m_CastleDescription);
    FIELD(eng::Handle<ElementWidget>, m_ElementImage);
    FIELD(eng::Handle<TextHandler>, m_CastlePower); // what the castle's look brings
    FIELD(eng::Handle<TextHandler>, m_LevelText);
    FIELD(LocalizedTermId, m_LevelTerm); // {0}: the level
    FIELD(eng::Handle<CastleResourceWidget>, m_GoldResourceWidget);
    FIELD(eng::Handle<CastleResourceWidget>, m_ScrollResourceWidget);
    FIELD(eng::Handle<CastleResourceWidget>, m_CardResourceWidget);
    FIELD(eng::Handle<GuiButton>, m_ResourceClaimButton);
    FIELD(eng::Handle<TimerWidget>, m_ResourceFullTimerWidget);
    FIELD(eng::Handle<TimerWidget>, m_NextResourceTimer); // in its place while there is nothing to claim
    FIELD(eng::Handle<eng::Object>, m_SkillContent);
    FIELD(eng::Handle<SkillWidget>, m_SkillTemplate);
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<GuiButton>, m_UpgradeButton);
    FIELD(eng::Handle<eng::Object>, m_MaxLevelGroup); // shown instead of the two
    FIELD(eng::Handle<eng::Object>, m_SkinGroup); // the way to other looks
    FIELD(eng::Handle<eng::Object>, m_LockedGroup); // instead of the skills, while they or the looks wait

    void Initialize(IContext&) override
    {
        m_ResourceClaimButton->SetListener({this, &UpgradeCastleScreen::ClaimResourceRewards});
        m_UpgradeButton->SetListener({this, &UpgradeCastleScreen::OnUpgrade});
        m_Price->Changed.add({this, &UpgradeCastleScreen::Refresh});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        auto* hub = Services().Get<CastleShowcase>(); // after a battle it may be empty still
        return hub ? hub->ShowCastle(Service<CastleSkinService>().GetEquipped()->m_Template)
                   : eng::finished();
    }
    void OnShow(bool) override
    {
        Follow(Service<CastleSkinService>().Changed, {this, &UpgradeCastleScreen::Refresh});
        Follow(Service<CastleSkillService>().Changed, {this, &UpgradeCastleScreen::Refresh});
        Messages::Publish(CampaignMessages::VISIT_CASTLE);
    }

    void Refresh()
    {
        const CastleIncome& income = Service<CastleSkinService>().Income();
        const CastleSkinSettingsId look = Service<CastleSkinService>().GetEquipped();
        m_CastleName->SetText(look->m_CastleName.GetTranslation());
        m_CastleDescription->SetText(look->m_CastleDescription.GetTranslation());
        m_ElementImage->SetElement(look->m_ElementSettingId);
        m_CastlePower->SetText(
            look->HasPower() ? Service<CastleSkinService>().GetPowerDescription(look) : "");
        m_LevelText->SetText(
            m_LevelTerm.GetTranslationFormatted(Service<CastleSkinService>().GetCastleLevel()));
        m_GoldResourceWidget->SetResourceData(income.GetResourceData(IncomeKind::Coins));
        m_ScrollResourceWidget->SetResourceData(income.GetResourceData(IncomeKind::Scrolls));
        m_CardResourceWidget->SetResourceData(income.GetResourceData(IncomeKind::Cards));
        m_ResourceClaimButton->setInteractable(!income.HasNothingToClaim());
        m_ResourceFullTimerWidget->object().setActive(!income.HasNothingToClaim());
        m_ResourceFullTimerWidget->SetEndTime(income.GetTimeUntilFull());
        m_NextResourceTimer->object().setActive(income.HasNothingToClaim());
        m_NextResourceTimer->SetEndTime(income.GetNextTime());

        m_SkinGroup->setActive(Service<CastleSkinService>().AreSkinsUnlocked());
        const bool isAllOpen = Service<CastleSkinService>().AreSkinsUnlocked()
            && Service<CastleSkillService>().AreSkillsUnlocked();
        m_SkillContent->setActive(isAllOpen);
        m_LockedGroup->setActive(!isAllOpen);
        const std::vector<CastleSkillSettingId> skills = Service<CastleSkillService>().GetAllSkills();
        const auto tiles = PopulateChildWidgets(
            *m_SkillContent, *m_SkillTemplate, skills.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < skills.size(); ++i)
            tiles[i]->SetSkill(Service<CastleSkillService>(), skills[i].GetGuid());

        const bool canRise = !Service<CastleSkinService>().MaxLevelReached();
        m_Price->SetPrice(canRise ? Service<CastleSkinService>().GetLevelPrice() : ItemList());
        m_UpgradeButton->object().setActive(canRise);
        m_UpgradeButton->setInteractable(Service<CastleSkinService>().CanUpgradeCastle());
        m_MaxLevelGroup->setActive(!canRise);
    }

    void ClaimResourceRewards()
    {
        eng::detach(ShowReward(Context(), Service<CastleSkinService>().Income().ClaimResources()));
        Refresh();
    }

    void OnUpgrade() { m_Price->Pay({this, &UpgradeCastleScreen::Upgrade}); }
    void Upgrade()
    {
        if (Service<CastleSkinService>().UpgradeCastle()) // it refreshes the page
            Slam(m_LevelText->object());
    }
};

} // namespace Corvane
