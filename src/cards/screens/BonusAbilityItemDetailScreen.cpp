#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/HeroCardLookupService.h"
#include "abilities/bonus/ICardForecast.h"
#include "abilities/bonus/screens/BonusAbilityItemWidget.h"
#include "abilities/bonus/screens/SpawnedCardsWidget.h"
#include "battle/GameplayCommonSetting.h"
#include "cards/DamageASecond.h"
#include "cards/screens/ShownFigures.h"
#include "core/ui/ImageExtensions.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// One value of a card.
class CardEffectWidget final : public ScreenWidget {
    DESCRIBED(CardEffectWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Text);

public:
    void Show(const AttributeSettings& kind, const std::string& text)
    {
        eng::detach(LoadSprite(m_Icon, kind.MainIcon));
        m_Text->SetText(text);
    }
};

/// One card in full: all that it gives, how far its unit has come in this run, and which cards open each
/// other.
class BonusAbilityItemDetailScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(BonusAbilityItemDetailScreen, SimpleScreen)
    FIELD(eng::Handle<CardPreviewItemWidget>, m_ItemDetail);
    FIELD(eng::Handle<TextHandler>, m_BonusTitle); // whose card it is
    FIELD(eng::Handle<TextHandler>, m_BonusSubtitle);
    FIELD(eng::Handle<eng::Object>, m_Effects);
    FIELD(eng::Handle<CardEffectWidget>, m_Effect); // what each of them is a copy of
    FIELD(AttributeSettingId, m_DamageASecond); // of whom the card brings
    FIELD(eng::Handle<TextHandler>, m_CardDetails); // of cards without values
    FIELD(eng::Handle<TextHandler>, m_Count);
    FIELD(LocalizedTermId, m_CountText); // {0}: how often the run has taken it, {1}: how often it can
    FIELD(eng::Handle<SpawnCardWidget>, m_Unit); // only while the run has that unit
    FIELD(eng::Handle<eng::Object>, m_BeforeGroup); // with the cards that open this one
    FIELD(eng::Handle<eng::Object>, m_BeforeRoot);
    FIELD(eng::Handle<eng::Object>, m_AfterGroup); // with those that it opens
    FIELD(eng::Handle<eng::Object>, m_AfterRoot);
    FIELD(eng::Handle<BonusAbilityItemWidget>, m_ItemTemplate);
    FIELD(eng::Handle<GuiButton>, m_ChainButton); // for cards that open others, or are opened by them
    FIELD(ScenerySettingId, m_ChainPreviewScenery);

    const HeroCardLookupService* m_HeroCardLookupService = nullptr;
    const BonusAbilityService* m_BonusAbilityService = nullptr; // none outside of battles
    BonusAbilitySettingId m_Shown;

    void Initialize(IContext& context) override
    {
        m_HeroCardLookupService = context.Services().Require<HeroCardLookupService>();
        m_BonusAbilityService = context.Services().Get<BonusAbilityService>();
        m_ChainButton->SetListener({this, &BonusAbilityItemDetailScreen::OpenChain});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const BonusAbilitySettingId id = m_Shown = dataDelivery.Require<ShownBonusAbility>()->Card;
        const BonusAbilitySetting& card = *id;
        m_ItemDetail->SetCard(card);
        m_BonusTitle->SetText(card.GetBonusTitle());
        m_BonusSubtitle->SetText(card.GetBonusSubtitle());
        ShowEffects(card);
        const int taken = m_BonusAbilityService ? m_BonusAbilityService->GetTakenCount(id) : 0;
        m_Count->SetText(m_CountText.GetTranslationFormatted(taken, card.AvailableCount));
        ShowUnit(card);
        m_ChainButton->object().setActive(
            m_HeroCardLookupService->GetUnlockType(card) != CardUnlockType::None);
        ShowCards(*m_BeforeGroup, *m_BeforeRoot, m_HeroCardLookupService->GetCardsBefore(card));
        ShowCards(*m_AfterGroup, *m_AfterRoot, m_HeroCardLookupService->GetCardsAfter(card));
        return eng::finished();
    }

    void OpenChain() { Service<ISceneryService>().Show(m_ChainPreviewScenery, {ShownBonusAbility(m_Shown)}); }

    void ShowEffects(const BonusAbilitySetting& card) const
    {
        const int tier = card.GetUpgradeTier(Context());
        const auto* forecast = Services().Get<ICardForecast>(); // none outside of battles
        const ItemAttributes effects = forecast ? forecast->GetEffects(card) : card.GetShownAttributes(tier);
        m_CardDetails->SetText(effects.empty() ? card.GetDetailsDescription(tier) : "");
        const auto [strength, damage] = GetStrength(card);
        const std::vector<CardEffectWidget*> rows = PopulateChildWidgets(
            *m_Effects, *m_Effect, effects.size() + (damage > 0 ? 1 : 0), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < effects.size(); ++i) {
            const AttributeSettings& kind = *effects[i].Sid;
            rows[i]->Show(kind, kind.GetDescription(kind.GetDisplayPower(effects[i].V), 1));
        }
        if (damage > 0)
            rows.back()->Show(*strength,
                strength->FormatData(damage, 1, {.OnlyValue = true}) + " "
                    + strength->Description.GetTranslation());
    }

    /// Of whom the card brings, at the level that the player has reached. Traps do all at once.
    std::pair<AttributeSettingId, double> GetStrength(const BonusAbilitySetting& card) const
    {
        const UnitInventoryItem* unit = FindBroughtUnit(Context(), card);
        if (!unit)
            return {};
        if (card.GetUnit()->m_CardType != UnitCardType::Trap)
            return {m_DamageASecond, GetDamageASecond(Context(), *unit)};
        const AttributeSettingId kind
            = Settings<GameplayCommonSetting>().GetAttackAttrByElement(card.GetUnit()->m_ElementType);
        return {kind, GetTrapDamage(Context(), *unit)};
    }

    void ShowUnit(const BonusAbilitySetting& card) const
    {
        const bool rises = card.UsesCardLevelProgression();
        m_Unit->object().setActive(rises);
        if (rises)
            m_Unit->SetCard({&card,
                m_BonusAbilityService
                    ? m_BonusAbilityService->Progression().GetUnitUpgradeCount(card.GetUnit().GetGuid())
                    : 0});
    }

    void ShowCards(
        eng::Object& group, eng::Object& root, const std::vector<const BonusAbilitySetting*>& cards) const
    {
        group.setActive(!cards.empty());
        const auto items
            = PopulateChildWidgets(root, *m_ItemTemplate, cards.size(), Widgets(), Surplus::Destroy);
        for (size_t i = 0; i < items.size(); ++i)
            items[i]->SetBonusAbility(*cards[i]);
    }
};

} // namespace Corvane
