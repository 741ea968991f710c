#include "abilities/attributes/ElementSetting.h"
#include "abilities/bonus/BonusDetails.h"
#include "battle/GameplayCommonSetting.h"
#include "cards/CardService.h"
#include "cards/estimates/DamageASecond.h"
#include "cards/estimates/ShownFigures.h"
#include "cards/screens/BasicCardWidget.h"
#include "cards/screens/CardItem.h"
#include "cards/screens/CardPiecesWidget.h"
#include "cards/screens/HeroPathScreenWidget.h"
#include "cards/screens/UnitAttributeWidget.h"
#include "cards/screens/UnitStage.h"
#include "castle/campaign/StageStrength.h"
#include "core/ui/ImageExtensions.h"
#include "engine/motion/Tweens.h"
#include "framework/IContext.h"
#include "inventory/items/UnitInventory.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/Slam.h"

namespace Corvane {

/// A hero, a weapon or a trap in full: what it can, what its next level brings, and what that costs.
class UpgradeUnitScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(UpgradeUnitScreen, SimpleScreen)
    FIELD(eng::Handle<BasicCardWidget>, m_Card);
    FIELD(eng::Handle<eng::Object>, m_CardGroup); // the picture with its frame
    FIELD(eng::Handle<eng::Image>, m_ImageUnit);
    FIELD(eng::AssetRef<UnitStage>, m_Stage); // behind the page, where it stands alive
    FIELD(eng::Handle<eng::Object>, m_CardLevel);
    FIELD(eng::Handle<TextHandler>, m_UnitRarityName);
    FIELD(LocalizedTermId, m_UnitRarityText); // {0}: its rarity, {1}: what it is
    FIELD(eng::Handle<ElementWidget>, m_CombatType);
    FIELD(eng::Handle<TextHandler>, m_CombatTypeName);
    FIELD(eng::Handle<TextHandler>, m_UnitDescription);
    FIELD(eng::Handle<eng::Object>, m_AttributesContent);
    FIELD(eng::Handle<UnitAttributeWidget>, m_UnitAttributeWidget);
    FIELD(AttributeSettingId, m_DamageASecond); // the first of them
    FIELD(LocalizedTermId, m_HitsText); // explains it; {0}: for how many hits a shot counts
    FIELD(LocalizedTermId, m_AmongManyText); // the same in two words
    FIELD(LocalizedTermId, m_BeamHitsText); // the same for a beam that is held
    FIELD(AttributeSettingId, m_DamageAtOnce); // of traps
    FIELD(eng::Handle<TextHandler>, m_Reach); // what that means
    FIELD(LocalizedTermId, m_ReachText); // {0}: the last stage where it fells everybody but bosses
    FIELD(eng::Handle<HeroPathScreenWidget>, m_HeroPathWidget);
    FIELD(ScenerySettingId, m_AllCardsScenery);
    FIELD(ScenerySettingId, m_CardScenery); // shows one of them among all that battles offer
    FIELD(eng::Handle<GuiButton>, m_AllCardsButton);

    FIELD(eng::Handle<CardPiecesWidget>, m_PuzzleProgress);
    FIELD(eng::Handle<eng::Object>, m_CopiesGroup); // instead of it while no level takes any
    FIELD(eng::Handle<TextHandler>, m_Copies);
    FIELD(LocalizedTermId, m_CopiesText); // {0}: how many the player has, {1}: the level that takes some
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<GuiButton>, m_LevelUpButton);
    FIELD(eng::Handle<eng::Object>, m_MaxGroup); // instead of these three at the highest level
    FIELD(eng::Handle<GuiButton>, m_EquipButton); // of weapons
    FIELD(eng::Handle<eng::Object>, m_EquipedGroup);
    FIELD(eng::Handle<GuiButton>, m_PreviousButton);
    FIELD(eng::Handle<GuiButton>, m_NextButton);

    std::vector<UnitSettingId> m_NavigableCards;
    UnitSettingId m_Shown;
    eng::Handle<UnitStage> m_OpenStage;
    std::vector<UnitAttributeWidget*> m_AttributeWidgets;

    void Initialize(IContext&) override
    {
        m_LevelUpButton->SetListener({this, &UpgradeUnitScreen::AskToLevelUp});
        m_Price->Changed.add({this, &UpgradeUnitScreen::UpdateData});
        m_EquipButton->SetListener({this, &UpgradeUnitScreen::EquipCard});
        m_PreviousButton->SetListener({this, &UpgradeUnitScreen::NavigatePrevious});
        m_NextButton->SetListener({this, &UpgradeUnitScreen::NavigateNext});
        m_AllCardsButton->SetListener({this, &UpgradeUnitScreen::OpenAllCards});
        m_HeroPathWidget->Clicked.add({this, &UpgradeUnitScreen::OnStepClicked});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        m_NavigableCards.clear();
        for (const UnitCardType type : {UnitCardType::Hero, UnitCardType::Weapon, UnitCardType::Trap})
            for (const int uid :
                Service<CardService>().GetCompleteCardList(type, CardService::Unlocked::Only))
                m_NavigableCards.push_back(Service<CardService>().GetUnitSettingsID(uid));
        if (!m_OpenStage)
            m_OpenStage = &AddToWorld(*m_Stage);
        if (const auto* item = dataDelivery.Get<CardItem>())
            SelectCard(item->Unit);
        else // a link names no card; everybody has a weapon
            SelectCard(m_Shown.IsEmpty() ? m_NavigableCards.front() : m_Shown);
        return eng::finished();
    }

    void SelectCard(const UnitSettingId& unit)
    {
        m_Shown = unit;
        eng::detach(LoadSprite(m_ImageUnit, unit->m_UpgradeIcon));
        eng::detach(m_OpenStage->Show(unit));
        UpdateData();
    }

    const UnitInventoryItem& Card() const { return *Service<CardService>().GetCard(m_Shown); }

    // --- showing

    void UpdateData()
    {
        const BaseUnitSetting& unit = *m_Shown;
        const UnitInventoryItem& card = Card();
        m_Card->SetCard(m_Shown);
        m_UnitRarityName->SetText(m_UnitRarityText.GetTranslationFormatted(
            unit.ItemRarity->RarityName.GetTranslation(), unit.ItemTypeText.GetTranslation()));
        m_CombatType->SetElement(unit.m_CombatType);
        m_CombatTypeName->SetText(unit.m_CombatType->Description.GetTranslation());
        m_UnitDescription->SetText(unit.m_ToolTipText.GetTranslation());
        m_HeroPathWidget->SetUnit(unit, card.GetLevel());
        m_EquipButton->object().setActive(
            unit.CanEquip() && !Service<CardService>().IsEquipped(card.ItemUID()));
        m_EquipedGroup->setActive(unit.CanEquip() && Service<CardService>().IsEquipped(card.ItemUID()));
        m_PreviousButton->setInteractable(m_NavigableCards.size() > 1);
        m_NextButton->setInteractable(m_NavigableCards.size() > 1);

        const UpgradePriceData* price = unit.GetPriceData(card.GetLevel());
        const bool rises = price && !unit.ReachedMaxLevel(card.GetLevel());
        m_MaxGroup->setActive(!rises);
        m_LevelUpButton->object().setActive(rises);
        m_PuzzleProgress->object().setActive(rises && price->PuzzleRequired > 0);
        ShowCopies(unit, card);
        const int lacking = rises ? price->PuzzleRequired - card.GetCount() : 0;
        m_Price->SetPrice(rises ? price->TotalCost : ItemList(),
            lacking > 0 ? InventoryItemCreateData(card.GetSettingsID(), lacking) : InventoryItemCreateData());
        if (rises) {
            m_PuzzleProgress->SetPieces(card.GetCount(), price->PuzzleRequired);
            m_LevelUpButton->setInteractable(Service<CardService>().CanLevelUp(card.ItemUID()));
        }
        ShowAttributes(unit, card, rises ? 1 : 0);
    }

    void ShowCopies(const BaseUnitSetting& unit, const UnitInventoryItem& card) const
    {
        const int levels = static_cast<int>(unit.m_UpgradePriceData.size());
        int level = card.GetLevel();
        while (level < levels && unit.GetPriceData(level)->PuzzleRequired == 0)
            ++level;
        const bool isLater = card.GetCount() > 0 && level > card.GetLevel() && level < levels;
        m_CopiesGroup->setActive(isLater);
        if (isLater)
            m_Copies->SetText(m_CopiesText.GetTranslationFormatted(card.GetCount(), level));
    }

    void ShowReach(double hit, double nextHit) const
    {
        const int now = GetLastStageFelledBy(Context(), hit), next = GetLastStageFelledBy(Context(), nextHit);
        m_Reach->SetText(now == 0 ? ""
                                  : m_ReachText.GetTranslationFormatted(std::to_string(now)
                                        + (next > now ? " → " + std::to_string(next) : "")));
    }

    void ShowAttributes(const BaseUnitSetting& unit, const UnitInventoryItem& card, int levelsAbove)
    {
        std::vector<AttributeSettingId> attributes;
        for (const AttributeUpgrade& upgrade : unit.AttrUpgrades.m_Upgrades)
            if (upgrade.Visible && upgrade.AttrId.IsValid())
                attributes.push_back(upgrade.AttrId);
        const ShownFigures now(Context(), card, 0), next(Context(), card, levelsAbove);
        const bool isTrap = unit.m_CardType == UnitCardType::Trap; // it does all at once
        const double damage = isTrap ? 0 : GetDamageASecond(Context(), card);
        const auto& common = Settings<GameplayCommonSetting>();
        const AttributeSettingId attack = common.GetAttackAttrByElement(unit.m_ElementType);
        // Who has more figures does other things than to fell enemies at once, and leaves no room for it.
        constexpr size_t MostFiguresAboveIt = 3;
        if (isTrap && attributes.size() <= MostFiguresAboveIt)
            ShowReach(now.Get(attack), next.Get(attack));
        else
            m_Reach->SetText("");
        const size_t before = damage > 0 ? 1 : 0;
        m_AttributeWidgets = PopulateChildWidgets(*m_AttributesContent, *m_UnitAttributeWidget,
            before + attributes.size(), Widgets(), Surplus::Hide);
        if (before > 0)
            m_AttributeWidgets.front()->SetData(m_DamageASecond, damage,
                GetDamageASecond(Context(), card, levelsAbove),
                DescribeHits(damage, now.Get(common.GetCooldownAttrByElement(unit.m_ElementType)),
                    now.GetBeamTime(), now.Get(attack)));
        for (size_t i = 0; i < attributes.size(); ++i)
            m_AttributeWidgets[before + i]->SetData(
                isTrap && attributes[i] == attack ? m_DamageAtOnce : attributes[i], now.Get(attributes[i]),
                next.Get(attributes[i]));
    }

    /// Or the damage a second seems to contradict that of a hit.
    FigureNote DescribeHits(double damageASecond, double pause, double beamTime, double damageOfHit) const
    {
        constexpr double Several = 1.5;
        const double hits = damageOfHit > 0 ? damageASecond * (pause + beamTime) / damageOfHit : 0;
        if (hits < Several)
            return {};
        if (beamTime > 0)
            return {.Text = m_BeamHitsText.GetTranslationFormatted(eng::nearest(hits))};
        return {m_AmongManyText.GetTranslation(), m_HitsText.GetTranslationFormatted(eng::nearest(hits))};
    }

    // --- what the player does

    void AskToLevelUp() { m_Price->Pay({this, &UpgradeUnitScreen::LevelUpCard}); }
    void LevelUpCard()
    {
        std::vector<eng::Object*> growing; // by this level: afterwards the page tells of the next one
        for (const UnitAttributeWidget* attribute : m_AttributeWidgets)
            if (attribute->HasUpgrade())
                growing.push_back(&attribute->object());
        if (!Service<CardService>().LevelUp(Card().ItemUID()))
            return;
        UpdateData();
        PlayUpgradeEffects(growing);
    }

    void EquipCard()
    {
        Service<CardService>().Equip(Card().ItemUID());
        UpdateData();
    }

    void NavigatePrevious() { NavigateTo(-1); }
    void NavigateNext() { NavigateTo(1); }

    void NavigateTo(int direction) // round and round
    {
        const auto count = static_cast<int>(m_NavigableCards.size());
        const auto at
            = static_cast<int>(std::ranges::find(m_NavigableCards, m_Shown) - m_NavigableCards.begin());
        SelectCard(m_NavigableCards[static_cast<size_t>((at + direction + count) % count)]);
        eng::tween::complete(*m_CardGroup);
        const eng::Vec3 scale = m_CardGroup->localScale();
        m_CardGroup->setLocalScale(scale * 0.5f);
        eng::tween::scale(*m_CardGroup, scale, 0.22).ease(eng::Ease::OutBack).on(eng::Clock::Real);
    }

    void OpenAllCards() { Service<ISceneryService>().Show(m_AllCardsScenery, {CardItem(m_Shown)}); }

    void OnStepClicked(HeroPathWidget& step)
    {
        if (const BonusAbilityAttributes* card = step.GetStep().Card)
            Service<ISceneryService>().Show(m_CardScenery, {CardItem(m_Shown), ShownBonusAbility(*card)});
        else
            m_UnitDescription->SetText(step.GetStep().Ability->GetDescription());
    }

    /// The picture grows for a moment, the new level slams down, and the better figures jump one by one.
    void PlayUpgradeEffects(const std::vector<eng::Object*>& growing) const
    {
        using eng::Ease;
        eng::tween::complete(*m_CardGroup);
        const eng::Sequence card = eng::tween::sequence();
        card.on(eng::Clock::Real).bindTo(*m_CardGroup);
        card.append(eng::tween::scale(*m_CardGroup, 1.08f, 0.12).ease(Ease::OutQuad));
        card.join(eng::tween::punchRotation(*m_CardGroup, {0, 0, 2}, 0.25, 10, 0.5f));
        card.append(eng::tween::scale(*m_CardGroup, 1, 0.15).ease(Ease::OutBack));
        Slam(*m_CardLevel);

        double delay = 0;
        for (eng::Object* figure : growing) {
            eng::tween::complete(*figure);
            eng::tween::punchScale(*figure, eng::Vec3(0.15f), 0.4, 6, 0.5f).delay(delay).on(eng::Clock::Real);
            delay += 0.15;
        }
    }
};

} // namespace Corvane
