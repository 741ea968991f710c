#include "abilities/attributes/AttributeSettingsCollection.h"
#include "abilities/bonus/BonusAbilityService.h"
#include "abilities/bonus/BonusDetails.h"
#include "abilities/bonus/HeroCardLookupService.h"
#include "abilities/bonus/ICardForecast.h"
#include "abilities/bonus/screens/BonusAbilityItemWidget.h"
#include "abilities/bonus/screens/SpawnedCardsWidget.h"
#include "cards/estimates/DamageASecond.h"
#include "cards/estimates/ShownFigures.h"
#include "core/ui/ImageExtensions.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"
#include "ui/widgets/GuiButton.h"

namespace Corvane {

/// One value of a card. The first of its group stands below its heading.
class CardEffectWidget final : public ScreenWidget {
    DESCRIBED(CardEffectWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Image>, m_Icon);
    FIELD(eng::Handle<TextHandler>, m_Text);
    FIELD(eng::Handle<TextHandler>, m_Heading);
    FIELD(float, m_Height) = 64; // canvas units, without the heading
    FIELD(float, m_HeadingHeight) = 42;

public:
    enum class Heading { Shown, Hidden };
    void Show(const AttributeSettingId& kind, const std::string& text, Heading heading)
    {
        const auto& attributes = Settings<AttributeSettingsCollection>();
        const size_t place = attributes.GetGroup(kind);
        const AttributeRendering* group
            = place < attributes.RenderingGroups.size() ? &attributes.RenderingGroups[place] : nullptr;
        eng::detach(LoadSprite(m_Icon, kind->MainIcon.isEmpty() && group ? group->MainIcon : kind->MainIcon));
        m_Text->SetText(text);
        const bool hasHeading = heading == Heading::Shown && group;
        m_Heading->object().setActive(hasHeading);
        if (hasHeading)
            m_Heading->SetText(group->GroupName.GetTranslation(), group->Color);
        auto& rectangle = eng::Rectangle::require(object());
        rectangle.setSize({rectangle.size().x, m_Height + (hasHeading ? m_HeadingHeight : 0)});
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
    FIELD(LocalizedTermId, m_NowText); // {0}: a value, {1}: what is left of it now
    FIELD(LocalizedTermId, m_InBattleText); // {0}: the same, below the value, where no battle is
    FIELD(eng::Handle<eng::Object>, m_LessGroup); // tells why less is left
    FIELD(eng::Handle<eng::Object>, m_HereGroup); // tells why somebody does less here than his page says
    FIELD(AttributeSettingId, m_DamageASecond); // of whom the card brings
    FIELD(AttributeSettingId, m_DamageAtOnce); // of a trap
    FIELD(eng::Handle<TextHandler>, m_CardDetails); // of cards without values
    FIELD(eng::Handle<TextHandler>, m_Count);
    FIELD(LocalizedTermId, m_CountText); // {0}: how often the run has taken it, {1}: how often it can
    FIELD(LocalizedTermId, m_MostText); // the latter alone, outside of battles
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
        m_Count->SetText(m_BonusAbilityService
                ? m_CountText.GetTranslationFormatted(
                      m_BonusAbilityService->GetTakenCount(id), card.AvailableCount)
                : m_MostText.GetTranslationFormatted(card.AvailableCount));
        ShowUnit(card);
        m_ChainButton->object().setActive(
            m_HeroCardLookupService->GetUnlockType(card) != CardUnlockType::None);
        ShowCards(*m_BeforeGroup, *m_BeforeRoot, m_HeroCardLookupService->GetCardsBefore(card));
        ShowCards(*m_AfterGroup, *m_AfterRoot, m_HeroCardLookupService->GetCardsAfter(card));
        return eng::finished();
    }

    void OpenChain() { Service<ISceneryService>().Show(m_ChainPreviewScenery, {ShownBonusAbility(m_Shown)}); }

    struct Line {
        AttributeSettingId Kind;
        std::string Text;
        size_t Group; // its place among all groups
    };

    void ShowEffects(const BonusAbilitySetting& card) const
    {
        const int tier = card.GetUpgradeTier(Context());
        const auto& attributes = Settings<AttributeSettingsCollection>();
        const ItemAttributes alone = card.GetShownAttributes(tier),
                             now = Service<ICardForecast>().GetEffects(card);
        std::vector<Line> lines;
        bool isLess = false;
        for (size_t i = 0; i < alone.size(); ++i) {
            const AttributeSettings& kind = *alone[i].Sid;
            std::string text = card.GetValueText(alone[i], tier);
            const auto number
                = [&kind](double value) { return kind.FormatData(kind.GetDisplayPower(value), 1, {}); };
            if (text.empty() || !attributes.IsShownInActiveDetails(alone[i].Sid))
                continue;
            const bool isLeft = number(now[i].V) == number(alone[i].V);
            isLess |= !isLeft;
            if (!isLeft && m_BonusAbilityService)
                text = m_NowText.GetTranslationFormatted(text, number(now[i].V));
            const size_t group = attributes.GetGroup(alone[i].Sid);
            const auto add = [&](std::string line) {
                lines.insert(std::ranges::upper_bound(lines, group, {}, &Line::Group),
                    {alone[i].Sid, std::move(line), group});
            };
            add(std::move(text));
            if (!isLeft && !m_BonusAbilityService)
                add(m_InBattleText.GetTranslationFormatted(number(now[i].V)));
        }
        m_LessGroup->setActive(isLess);
        m_HereGroup->setActive(
            m_BonusAbilityService && card.GetSettingType() == BonusAbilitySettingType::SpawnUnit);
        m_CardDetails->SetText(!lines.empty() ? ""
                : alone.empty()               ? card.GetDetailsDescription(tier)
                                              : card.GetEffectText(tier));
        // In a battle the choice tells what they will find to do there: less than they can.
        if (const auto [strength, damage] = GetStrength(card); damage > 0 && !m_BonusAbilityService)
            lines.push_back({strength,
                strength->FormatData(damage, 1, {.OnlyValue = true}) + " "
                    + strength->Description.GetTranslation(),
                attributes.GetGroup(strength)});
        ShowLines(lines);
    }

    void ShowLines(const std::vector<Line>& lines) const
    {
        const std::vector<CardEffectWidget*> rows
            = PopulateChildWidgets(*m_Effects, *m_Effect, lines.size(), Widgets(), Surplus::Hide);
        const bool hasGroups = !lines.empty() && lines.front().Group != lines.back().Group;
        for (size_t i = 0; i < rows.size(); ++i) {
            const bool isFirst = i == 0 || lines[i].Group != lines[i - 1].Group;
            rows[i]->Show(lines[i].Kind, lines[i].Text,
                hasGroups && isFirst ? CardEffectWidget::Heading::Shown : CardEffectWidget::Heading::Hidden);
        }
    }

    /// Of whom the card brings, at the level that the player has reached. Traps do all at once.
    std::pair<AttributeSettingId, double> GetStrength(const BonusAbilitySetting& card) const
    {
        const UnitInventoryItem* unit = FindBroughtUnit(Context(), card);
        if (!unit)
            return {};
        return card.GetUnit()->m_CardType == UnitCardType::Trap
            ? std::pair(m_DamageAtOnce, GetTrapDamage(Context(), *unit))
            : std::pair(m_DamageASecond, GetDamageASecond(Context(), *unit));
    }

    void ShowUnit(const BonusAbilitySetting& card) const
    {
        const bool rises = m_BonusAbilityService && card.UsesCardLevelProgression();
        m_Unit->object().setActive(rises);
        if (rises)
            m_Unit->SetCard(
                {&card, m_BonusAbilityService->Progression().GetUnitUpgradeCount(card.GetUnit().GetGuid())});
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
