#include "cards/CharacterInventoryService.h"
#include "cards/estimates/BestGems.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "cards/gems/CharacterGemItemEquipScreenData.h"
#include "cards/gems/EquipmentWidget.h"
#include "cards/gems/GemListWidget.h"
#include "cards/gems/GemSlotBigWidget.h"
#include "cards/gems/GemSlotVeryBigWidget.h"
#include "engine/motion/Tweens.h"
#include "engine/render/Palette.h"
#include "framework/IContext.h"
#include "inventory/items/EquipmentInventory.h"
#include "inventory/items/GemInventory.h"
#include "inventory/widgets/PayButtonWidget.h"
#include "inventory/widgets/PriceListWidget.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// One piece of gear: its next level, its sockets, and the gems that fit them.
class CharacterGemItemEquipScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(CharacterGemItemEquipScreen, SimpleScreen)
    FIELD(eng::Handle<TextHandler>, m_EquipmentName);
    FIELD(eng::Handle<TextHandler>, m_Rarity);
    FIELD(eng::Handle<EquipmentWidget>, m_EquipmentWidget);
    FIELD(eng::Handle<GuiButton>, m_MoveLeftButton); // to the other pieces, round and round
    FIELD(eng::Handle<GuiButton>, m_MoveRightButton);
    FIELD(eng::Handle<TextHandler>, m_Effect);
    FIELD(LocalizedTermId, m_EffectText); // {0}: what the next level adds
    FIELD(eng::Handle<TextHandler>, m_Gain); // and what comes of it
    FIELD(eng::Handle<PriceListWidget>, m_Price);
    FIELD(eng::Handle<GuiButton>, m_LevelUp);

    FIELD(std::vector<eng::Handle<GemSlotBigWidget>>, m_GemSlots);
    FIELD(eng::Handle<PayButtonWidget>, m_BuySlotShopProduct); // in place of the last one until it is bought
    FIELD(eng::Handle<eng::Object>, m_SlotForSale); // above that price

    FIELD(eng::Handle<GemSlotVeryBigWidget>, m_GemToEquip);
    FIELD(eng::Handle<eng::Object>, m_SelectGemsMessageGroup); // while none is chosen
    FIELD(eng::Handle<eng::Object>, m_EmptyGemsGroup); // the player has none for this piece...
    FIELD(eng::Handle<eng::Object>, m_NoOtherGemsGroup); // ...but those in its sockets
    FIELD(eng::Handle<eng::Object>, m_ReplaceGemMessage); // the next tap on a socket replaces its gem
    FIELD(eng::Handle<GuiButton>, m_CloseReplaceButton);
    FIELD(LocalizedTermId, m_ReplacedText); // what is said then
    FIELD(eng::Handle<GemListWidget>, m_GemItems);

    const EquipmentSettingCollection* m_Settings = nullptr;
    CharacterGemItemEquipScreenData m_Shown;
    bool m_IsReplacing = false;

    void Initialize(IContext& context) override
    {
        m_Settings = context.Settings().Require<EquipmentSettingCollection>();
        m_MoveLeftButton->SetListener({this, &CharacterGemItemEquipScreen::OpenPreviousSlot});
        m_MoveRightButton->SetListener({this, &CharacterGemItemEquipScreen::OpenNextSlot});
        m_LevelUp->SetListener({this, &CharacterGemItemEquipScreen::EquipLevelUp});
        m_Price->Changed.add({this, &CharacterGemItemEquipScreen::RefreshGear});
        m_CloseReplaceButton->SetListener({this, &CharacterGemItemEquipScreen::LeaveReplaceMode});
        m_BuySlotShopProduct->Bought.add(
            {this, &CharacterGemItemEquipScreen::LeaveReplaceMode}); // there is room now
        m_GemToEquip->ReplaceWanted.add({this, &CharacterGemItemEquipScreen::EnterReplaceMode});
        m_GemToEquip->Refined.add({this, &CharacterGemItemEquipScreen::SelectGem});
        m_GemItems->Clicked.add({this, &CharacterGemItemEquipScreen::OnGemClicked});
        for (const auto& socket : m_GemSlots)
            socket->Clicked.add({this, &CharacterGemItemEquipScreen::OnSocketClicked});
    }

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        if (const auto* data = dataDelivery.Get<CharacterGemItemEquipScreenData>())
            m_Shown = *data;
        m_EquipmentWidget->SetSlot(m_Shown.Slot);
        m_IsReplacing = false;
        return eng::finished();
    }
    void OnShow(bool) override
    {
        Follow(Service<CharacterInventoryService>().EquipmentChanged,
            {this, &CharacterGemItemEquipScreen::Refresh});
    }

    // --- what the player does

    void OpenPreviousSlot() { OpenSlot(std::size(AllEquipmentSlots) - 1); }
    void OpenNextSlot() { OpenSlot(1); }
    void OpenSlot(size_t steps)
    {
        const size_t next = (static_cast<size_t>(m_Shown.Slot) + steps) % std::size(AllEquipmentSlots);
        m_Shown.Slot = AllEquipmentSlots[next];
        m_EquipmentWidget->SetSlot(m_Shown.Slot);
        SelectGem(-1);
    }

    void EquipLevelUp() { m_Price->Pay({this, &CharacterGemItemEquipScreen::Upgrade}); }
    void Upgrade()
    {
        if (Service<CharacterInventoryService>().TryToUpgrade(m_Shown.Slot))
            Jump(m_Effect->object(), 0.15f, 0.4);
    }

    void OnGemClicked(GemItemWidget& gem) { SelectGem(gem.GetGem()); }
    void SelectGem(int uid)
    {
        m_Shown.SelectedGem = uid;
        LeaveReplaceMode();
        if (uid >= 0)
            Jump(m_GemToEquip->object(), 0.05f, 0.35); // it fills nearly the whole width
    }

    void OnSocketClicked(GemSlotBigWidget& socket)
    {
        if (!m_IsReplacing)
            return SelectGem(socket.GetGem());
        m_IsReplacing = false;
        Service<CharacterInventoryService>().ReplaceGem(m_Shown.SelectedGem, socket.GetGem());
        Service<IFlyOverManager>().Hint(m_ReplacedText.GetTranslation());
    }

    void EnterReplaceMode()
    {
        m_IsReplacing = true;
        Refresh();
    }
    void LeaveReplaceMode()
    {
        m_IsReplacing = false;
        Refresh();
    }

    // --- what the player sees

    static void Jump(eng::Object& part, float strength, double seconds)
    {
        eng::tween::complete(part);
        eng::tween::punchScale(part, eng::Vec3(strength), seconds);
    }

    void Refresh()
    {
        RefreshGear();
        RefreshSockets();
        RefreshGems();
    }

    void RefreshGear()
    {
        const EquipmentInventoryItem* gear = Service<CharacterInventoryService>().GetEquipment(m_Shown.Slot);
        if (!gear)
            return;
        m_EquipmentName->SetText(gear->GetSettings()->GetItemName());
        if (const RaritySettingId rarity
            = Service<CharacterInventoryService>().GetEquipmentRarity(m_Shown.Slot);
            rarity.IsValid()) {
            m_Rarity->SetText(rarity->RarityName.GetTranslation());
            m_Rarity->SetColor(eng::paletteColour(rarity->Hue.toText() + "-light"));
        }
        if (const ItemAttributes& gives = gear->GetSettings<EquipmentSetting>()->ItemAttributeData;
            !gives.empty()) {
            const auto& [attribute, value] = gives.front();
            const double now = attribute->GeneratePower(gear->GetLevel(), value),
                         next = attribute->GeneratePower(gear->GetLevel() + 1, value);
            m_Effect->SetText(m_EffectText.GetTranslationFormatted(
                attribute->FormatData(next - now, 1, {.OnlyValue = true})));
            m_Gain->SetText(Service<IUpgradeAdvisor>().DescribeNextLevel(gear->GetSettingsID().GetGuid()));
        }
        m_Price->SetPrice(Service<CharacterInventoryService>().GetEquipUpgradeCost(m_Shown.Slot));
        m_LevelUp->setInteractable(Service<CharacterInventoryService>().CanUpgrade(m_Shown.Slot));
    }

    void RefreshSockets()
    {
        const std::vector<int> gems = Service<CharacterInventoryService>().GetEquippedGems(m_Shown.Slot);
        auto marked = std::ranges::find(gems, m_Shown.SelectedGem);
        if (marked == gems.end()) // the first empty socket: players should fill it before they buy another
            marked = std::ranges::find(gems, -1);
        for (size_t i = 0; i < m_GemSlots.size(); ++i) {
            GemSlotBigWidget& socket = *m_GemSlots[i];
            socket.object().setActive(i < gems.size());
            if (i >= gems.size())
                continue;
            socket.SetGem(Service<CharacterInventoryService>().GetGem(gems[i]));
            socket.SetSelected(gems.begin() + static_cast<ptrdiff_t>(i) == marked);
            socket.SetUsable(!m_IsReplacing
                || Service<CharacterInventoryService>().CanReplaceGem(m_Shown.SelectedGem, gems[i]));
        }
        const EquipmentSlotShop* shop = m_Settings->GetSlotShop(m_Shown.Slot);
        m_BuySlotShopProduct->SetProduct(
            shop && gems.size() < m_GemSlots.size() ? shop->ShopProductId : ShopProductSettingsId());
        m_SlotForSale->setActive(m_BuySlotShopProduct->object().isOn());
    }

    void RefreshGems()
    {
        std::vector<int> gems;
        for (const GemInventoryItem* gem : Service<CharacterInventoryService>().GetSpareGems(m_Shown.Slot))
            gems.push_back(gem->ItemUID());
        const std::vector<GemMove>& better = Service<BestGems>().Plan();
        for (const GemItemWidget* gem : m_GemItems->SetGems(gems)) {
            gem->SetSelected(gem->GetGem() == m_Shown.SelectedGem);
            gem->SetBetter(std::ranges::count(better, gem->GetGem(), &GemMove::Gem) > 0);
        }
        const bool isChosen = Service<CharacterInventoryService>().GetGem(m_Shown.SelectedGem);
        m_GemToEquip->SetGem(m_Shown.SelectedGem);
        m_GemItems->object().setActive(!m_IsReplacing);
        m_ReplaceGemMessage->setActive(m_IsReplacing);
        const bool isBare
            = std::ranges::all_of(Service<CharacterInventoryService>().GetEquippedGems(m_Shown.Slot),
                [](int uid) { return uid < 0; });
        m_EmptyGemsGroup->setActive(gems.empty() && isBare);
        m_NoOtherGemsGroup->setActive(gems.empty() && !isBare && !m_IsReplacing);
        m_SelectGemsMessageGroup->setActive(!isChosen && !gems.empty());
    }
};

} // namespace Corvane
