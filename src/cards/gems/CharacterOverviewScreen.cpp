#include "abilities/attributes/ElementWidget.h"
#include "battle/agents/features/AttackFeatureSetting.h"
#include "cards/CharacterService.h"
#include "cards/ShownCharacter.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "cards/estimates/ShownFigures.h"
#include "cards/estimates/WhatIf.h"
#include "cards/gems/CharacterItemWidget.h"
#include "cards/screens/UnitAttributeWidget.h"
#include "core/ui/ImageExtensions.h"
#include "engine/assets/Asset.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Tweens.h"
#include "framework/IContext.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "quests/IUserLevelService.h"
#include "quests/UserLevelSettings.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// All characters, and one of them in full: who it is, what having them does, and how to get or choose them.
class CharacterOverviewScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(CharacterOverviewScreen, SimpleScreen)
    FIELD(eng::Handle<GuiButton>, m_MoveLeftButton);
    FIELD(eng::Handle<GuiButton>, m_MoveRightButton);
    FIELD(eng::Handle<eng::Image>, m_CharacterImage); // of those without a stage
    FIELD(eng::Handle<ElementWidget>, m_ElementImage);
    FIELD(eng::Handle<TextHandler>, m_ElementText);
    FIELD(eng::Handle<TextHandler>, m_CharacterName);
    FIELD(eng::Handle<TextHandler>, m_CharacterDescription);
    FIELD(eng::Handle<TextHandler>, m_CharacterPower);
    FIELD(eng::Handle<TextHandler>, m_CharacterSkill);
    FIELD(eng::Handle<TextHandler>, m_Change); // against who leads now
    FIELD(eng::Handle<eng::Object>, m_AttributesContent); // of the character's own attack
    FIELD(eng::Handle<UnitAttributeWidget>, m_UnitAttributeWidget);
    FIELD(std::vector<eng::Handle<eng::Object>>, LegendaryGroups); // around those who bring an icon
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect); // of all characters
    FIELD(eng::Handle<eng::Object>, m_CharacterContent);
    FIELD(eng::Handle<CharacterItemWidget>, m_CharacterItemWidget);
    FIELD(eng::Handle<PayButtonWidget>, m_BuyButton); // these three take turns
    FIELD(eng::Handle<GuiButton>, m_EquipButton);
    FIELD(eng::Handle<eng::Object>, m_EquipedGroup);

    CharacterSettingId m_Shown; // none while it is closed
    eng::Handle<CharacterItemWidget> m_ShownTile;
    eng::Handle<eng::Object> m_Stage;

    void Initialize(IContext&) override
    {
        m_MoveLeftButton->SetListener({this, &CharacterOverviewScreen::ShowPrevious});
        m_MoveRightButton->SetListener({this, &CharacterOverviewScreen::ShowNext});
        m_EquipButton->SetListener({this, &CharacterOverviewScreen::OnEquip});
        m_BuyButton->Bought.add(
            {this, &CharacterOverviewScreen::Refresh}); // the player may want him for another set
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        const auto* shown = dataDelivery.Get<ShownCharacter>();
        Show(shown ? shown->Character : Service<CharacterService>().GetEquippedCharacter());
        return ShowPicture(m_Shown);
    }
    void OnShow(bool) override
    {
        if (HasJustCome())
            ScrollToShown(); // before, the tiles had no places yet
        else
            Refresh(); // the shop may have sold one of them meanwhile
    }
    void OnHide(bool, bool) override // they all stood there
    {
        for (const CharacterSettingId& character : Service<CharacterService>().GetAllCharacters())
            Service<CharacterService>().SetSeen(character);
    }
    void OnCleanUp(bool) override { m_Shown = {}; }

    void ShowPrevious() { Change(Service<CharacterService>().GetPreviousCharacter(m_Shown)); }
    void ShowNext() { Change(Service<CharacterService>().GetNextCharacter(m_Shown)); }
    void Change(const CharacterSettingId& character)
    {
        Show(character);
        ScrollToShown();
        eng::detach(ShowPicture(character));
    }
    void OnEquip()
    {
        Service<CharacterService>().EquipCharacter(m_Shown);
        Refresh();
    }
    void Refresh() { Show(m_Shown); }

    void Show(const CharacterSettingId& character)
    {
        m_Shown = character;
        const CharacterSetting& setting = *character;
        m_ElementImage->SetElement(setting.m_ElementSettingId);
        m_ElementText->SetText(setting.m_ElementSettingId->Description.GetTranslation());
        m_CharacterName->SetText(setting.GetItemName());
        m_CharacterDescription->SetText(setting.m_Description.GetTranslation());
        m_CharacterPower->SetText(eng::format("+{0:0}", std::max(setting.GetCharacterPower(), 0.)));
        m_CharacterSkill->SetText(setting.GetSkillDescription());
        const AttributeProvider change = Service<CharacterService>().GetChange(character);
        const auto& advisor = Service<IUpgradeAdvisor>();
        const std::string gain = advisor.DescribeBonus(change),
                          onTop = advisor.DescribeOnTop(setting.m_AttributeProviderSetting);
        m_Change->SetText(gain.empty() || onTop.empty() ? gain : gain + "\n" + onTop);
        ShowAttributes(setting, change);
        for (const eng::Handle<eng::Object>& group : LegendaryGroups)
            group->setActive(!setting.m_PremiumIcon.IsEmpty());
        const bool isOwned = Service<CharacterService>().IsOwned(character);
        const bool isEquipped = Service<CharacterService>().IsEquipped(character);
        m_BuyButton->SetProduct(isOwned ? ShopProductSettingsId() : setting.m_ProductSettingsId);
        m_EquipButton->object().setActive(isOwned && !isEquipped);
        m_EquipedGroup->setActive(isEquipped);
        ShowAll();
    }

    /// Alive, for who has a stage of his own.
    eng::Task<> ShowPicture(CharacterSettingId character)
    {
        const bool isAlive = !character->m_AnimatedIconTemplate.isEmpty();
        m_CharacterImage->object().setActive(!isAlive);
        if (!isAlive) {
            eng::destroy(std::exchange(m_Stage, nullptr));
            co_await LoadSprite(m_CharacterImage, character->m_MainSprite);
            co_return;
        }
        const auto stage
            = co_await eng::load<eng::Object>(character->m_AnimatedIconTemplate, eng::life(*this));
        if (m_Shown == character) // or it's somebody else's turn meanwhile
            eng::destroy(std::exchange(m_Stage, &AddToWorld(*stage)));
    }

    /// As if the character were chosen, and what the player's next level adds.
    void ShowAttributes(const CharacterSetting& character, const AttributeProvider& change)
    {
        std::vector<AttributeSettingId> attributes;
        if (character.m_AF.IsValid())
            for (const AttributeUpgrade& upgrade : character.m_AF->AttrUpgrades.m_Upgrades)
                if (upgrade.Visible && upgrade.AttrId.IsValid())
                    attributes.push_back(upgrade.AttrId);
        m_AttributesContent->setActive(!attributes.empty());
        if (attributes.empty())
            return;

        const int level = Service<IUserLevelService>().GetLevel(),
                  nextLevel = std::min(level + 1, Settings<UserLevelSettings>().GetMaxLevel());
        const WhatIf chosen(Context(), change);
        const ShownFigures now(Context(), *character.m_AF, level),
            next(Context(), *character.m_AF, nextLevel);
        const auto rows = PopulateChildWidgets(
            *m_AttributesContent, *m_UnitAttributeWidget, attributes.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < rows.size(); ++i)
            rows[i]->SetData(attributes[i], now.Get(attributes[i]), next.Get(attributes[i]));
    }

    void ShowAll()
    {
        const std::vector<CharacterSettingId> characters = Service<CharacterService>().GetAllCharacters();
        const auto widgets = PopulateChildWidgets(
            *m_CharacterContent, *m_CharacterItemWidget, characters.size(), Widgets(), Surplus::Hide);
        for (size_t i = 0; i < characters.size(); ++i) {
            widgets[i]->SetCharacter(characters[i], Service<CharacterService>(), characters[i] == m_Shown);
            widgets[i]->Clicked.clear();
            widgets[i]->Clicked.add({this, &CharacterOverviewScreen::OnCharacterClicked});
        }
        const auto shown = std::ranges::find(characters, m_Shown);
        m_ShownTile
            = shown == characters.end() ? nullptr : widgets[static_cast<size_t>(shown - characters.begin())];
    }
    void ScrollToShown()
    {
        constexpr double Seconds = 0.8;
        if (!m_ShownTile)
            return;
        eng::Canvases::current().layoutNow(m_ScrollRect->content());
        const eng::Vec2 place
            = m_ScrollRect->positionCentredOn(eng::Rectangle::require(m_ShownTile->object()));
        m_ScrollRect->stop();
        eng::tween::kill(*m_ScrollRect);
        eng::tween::scroll(*m_ScrollRect, place, Seconds).ease(eng::Ease::OutCubic).on(eng::Clock::Real);
    }
    void OnCharacterClicked(const CharacterSettingId& character)
    {
        if (character->m_Locked)
            Service<IFlyOverManager>().Hint(
                Settings<CharacterSettingCollection>().m_LockedMessage.GetTranslation());
        else
            Change(character);
    }
};

} // namespace Corvane
