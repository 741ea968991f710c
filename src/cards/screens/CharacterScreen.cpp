#include "cards/CardService.h"
#include "cards/CharacterInventoryService.h"
#include "cards/GemForge.h"
#include "cards/IGameAttributeProviderService.h"
#include "cards/screens/UpgradeTileWidget.h"
#include "castle/wall/WallSkinService.h"
#include "core/ui/ImageExtensions.h"
#include "framework/IContext.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenHelpers.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// Where players spend what they have won: on the character's gear, the cards and the wall. A tap chooses one
/// of them, and shows what its next level brings and costs.
class CharacterScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(CharacterScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_CharacterPower);
    FIELD(eng::Handle<eng::Object>, m_CardContent);
    FIELD(eng::Handle<UpgradeTileWidget>, m_CardTemplate);

    FIELD(eng::Handle<TextHandler>, m_Name);
    FIELD(eng::Handle<TextHandler>, m_Level);
    FIELD(LocalizedTermId, m_LevelText); // {0}: the level
    FIELD(eng::Handle<TextHandler>, m_Effect);
    FIELD(LocalizedTermId, m_EffectText); // {0}: now, {1}: on the next level, {2}: of what
    FIELD(LocalizedTermId, m_MaxLevelText);
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<GuiButton>, m_LevelUp);
    FIELD(eng::Handle<GuiButton>, m_Equip); // shown for weapons that stay at home

    FIELD(eng::Handle<GuiButton>, m_EquipGems); // once the best are in their sockets, it melts the others
    FIELD(ScenerySettingId, m_GemCombineScenery);
    FIELD(eng::Handle<GuiButton>, m_QuickUpgrade);
    FIELD(ScenerySettingId, m_ConfirmScenery); // asks before a lot is spent
    FIELD(LocalizedTermId, m_QuickUpgradeText); // {0}: the coins it takes, {1}: the power it brings

    IContext* m_Context = nullptr;
    CardService* m_Cards = nullptr;
    CharacterInventoryService* m_Gear = nullptr;
    WallSkinService* m_Wall = nullptr;
    IInventoryController* m_InventoryController = nullptr;
    const IGameAttributeProviderService* m_Power = nullptr;
    ISceneryService* m_SceneryService = nullptr;
    eng::Handle<UpgradeTileWidget> m_Chosen;
    std::vector<UpgradeTileWidget*> m_Tiles; // the wall, then cards

    void Initialize(IContext& context) override
    {
        m_Context = &context;
        m_Cards = context.Services().Require<CardService>();
        m_Gear = context.Services().Require<CharacterInventoryService>();
        m_Wall = context.Services().Require<WallSkinService>();
        m_InventoryController = context.Services().Require<IInventoryController>();
        m_Power = context.Services().Require<IGameAttributeProviderService>();
        m_SceneryService = context.Services().Require<ISceneryService>();
        m_LevelUp->SetListener({this, &CharacterScreen::OnLevelUp});
        m_Equip->SetListener({this, &CharacterScreen::OnEquip});
        m_QuickUpgrade->SetListener({this, &CharacterScreen::OnQuickUpgrade});
        m_EquipGems->SetListener({this, &CharacterScreen::OnEquipGems});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        FillTiles();
        Choose(*m_Tiles.front());
        return eng::finished();
    }

    void FillTiles()
    {
        m_Tiles.clear();
        std::vector<int> cards;
        for (const UnitCardType type : {UnitCardType::Weapon, UnitCardType::Hero, UnitCardType::Trap})
            for (const int uid : m_Cards->GetCompleteCardList(type, CardService::Unlocked::Only))
                cards.push_back(uid);
        const auto widgets = PopulateChildWidgets(
            *m_CardContent, *m_CardTemplate, cards.size() + 1, Widgets(), Surplus::Hide);
        AddTile(*widgets[0], MakeUpgradable(*m_Wall));
        for (size_t i = 0; i < cards.size(); ++i) {
            AddTile(*widgets[i + 1], MakeUpgradable(*m_Cards, cards[i]));
            widgets[i + 1]->object().setName(m_Tiles.back()->Target().Name());
        }
    }

    void AddTile(UpgradeTileWidget& tile, std::unique_ptr<Upgradable> target)
    {
        tile.SetTarget(std::move(target));
        tile.Clicked.clear();
        tile.Clicked.add({this, &CharacterScreen::Choose});
        m_Tiles.push_back(&tile);
    }

    void OnShow(bool) override { Refresh(); } // other screens have spent something

    void Choose(UpgradeTileWidget& tile)
    {
        m_Chosen = &tile;
        Refresh();
    }

    bool CanPay(const Upgradable& target) const
    {
        const ItemList price = target.Price();
        return !price.empty() && m_InventoryController->HasEnoughItems(price);
    }

    void Refresh()
    {
        m_CharacterPower->SetText(FlyOverDamageFormatter::Format(m_Power->GetPlayerCharacterPower()));
        for (UpgradeTileWidget* tile : m_Tiles) {
            tile->Refresh(CanPay(tile->Target()));
            tile->SetSelected(m_Chosen == tile);
        }
        const Upgradable& chosen = m_Chosen->Target();
        const Upgradable::Effect effect = chosen.GetEffect();
        const ItemList price = chosen.Price();
        m_Name->SetText(chosen.Name());
        m_Level->SetText(m_LevelText.GetTranslationFormatted(chosen.Level()));
        m_Effect->SetText(price.empty()
                ? m_MaxLevelText.GetTranslation()
                : m_EffectText.GetTranslationFormatted(effect.Now, effect.Next, effect.Name));
        m_Price->SetPrice(price);
        m_LevelUp->setInteractable(CanPay(chosen));
        m_Equip->object().setActive(chosen.CanEquip());
        m_QuickUpgrade->setInteractable(m_Gear->AnyEquipmentUpgradeAvailable());
        m_EquipGems->setInteractable(
            m_Gear->CanEquipBetterGems() || !GemForge(*m_Context).GetCombinableGems().empty());
    }

    void OnLevelUp()
    {
        m_Chosen->Target().Upgrade();
        Refresh();
    }

    void OnEquip()
    {
        m_Chosen->Target().Equip();
        Refresh();
    }

    void OnEquipGems()
    {
        if (m_Gear->CanEquipBetterGems()) {
            m_Gear->EquipBestGems();
            Refresh();
        } else {
            m_SceneryService->Show(m_GemCombineScenery);
        }
    }

    void OnQuickUpgrade() { eng::detach(QuickUpgrade()); }

    eng::Task<> QuickUpgrade()
    {
        const CharacterInventoryService::QuickUpgradeResult result = m_Gear->GetQuickUpgradeCost();
        const eng::Handle<CharacterScreen> self(this);
        const bool agreed = co_await AskPlayer(*m_SceneryService, m_ConfirmScenery,
            m_QuickUpgradeText.GetTranslationFormatted(result.Coins, result.Power));
        if (!self || !agreed)
            co_return;
        m_Gear->QuickUpgrade();
        Refresh();
    }
};

} // namespace Corvane
