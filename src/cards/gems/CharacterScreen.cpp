#include "cards/CardService.h"
#include "cards/CharacterInventoryService.h"
#include "cards/CharacterSetting.h"
#include "cards/GemForge.h"
#include "cards/ICharacterService.h"
#include "cards/estimates/BestGems.h"
#include "cards/estimates/IUpgradeAdvisor.h"
#include "cards/gems/CharacterGemItemEquipScreenData.h"
#include "cards/gems/GemListWidget.h"
#include "cards/gems/PowerUpgradeWidget.h"
#include "cards/screens/CardItem.h"
#include "core/ui/ImageExtensions.h"
#include "engine/tasks/Wait.h"
#include "engine/text/PlayerFormat.h"
#include "framework/IContext.h"
#include "inventory/badges/MiniNotificationService.h"
#include "inventory/items/GemInventory.h"
#include "inventory/items/UnitInventory.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/flyovers/FlyOverDamageFormatter.h"
#include "ui/flyovers/IFlyOverManager.h"
#include "ui/sceneries/GameScenerySettingCollection.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/SimpleScreen.h"

namespace Corvane {

/// The character's gear, the sets of gems for it, and those that are left over.
class CharacterScreen final : public SimpleScreen, public IInitializeWithContext {
    DESCRIBED(CharacterScreen, SimpleScreen)
    FIELD(eng::Handle<eng::Image>, m_CharacterImage);
    FIELD(eng::Handle<eng::Block>, m_WeaponFrame); // of this set
    FIELD(eng::Handle<eng::Image>, m_WeaponImage);
    FIELD(eng::Handle<GuiButton>, m_WeaponButton);
    FIELD(eng::Handle<TextHandler>, m_WeaponDamage); // a second
    FIELD(ScenerySettingId, m_WeaponsScenery); // shows the others
    FIELD(eng::Handle<PowerUpgradeWidget>, m_PowerUpgradeWidget);
    FIELD(eng::Handle<GuiButton>, m_QuickUpgrade);
    FIELD(LocalizedTermId, m_NothingToUpgradeText);
    FIELD(LocalizedTermId, m_QuickUpgradeText); // {0}: the coins it takes, {1}: the power it brings
    FIELD(LocalizedTermId, m_BetterBuyText); // {0}: what those coins had better go into, {1}: its next level
    FIELD(ScenerySettingId, m_ConfirmScenery); // asks before a lot is spent

    FIELD(eng::Handle<GuiButton>, m_EquipBest);
    FIELD(eng::Handle<GemListWidget>, m_Gems);
    FIELD(eng::Handle<eng::Object>, m_NoGemsGroup);
    FIELD(eng::Handle<eng::Label>, m_NoGems); // why it's empty
    FIELD(eng::Handle<eng::Object>, m_FewGemsGroup); // below the only row
    FIELD(eng::Handle<GuiButton>, m_CombineButton);
    FIELD(eng::Handle<eng::Object>, m_CombineNotification); // there are gems to melt
    FIELD(ScenerySettingId, m_GemCombineScenery);

    EquipmentSetType m_ShownSet = EquipmentSetType::SetA;

    void Initialize(IContext&) override
    {
        m_QuickUpgrade->SetListener({this, &CharacterScreen::OnQuickUpgrade});
        m_QuickUpgrade->Refused.add({this, &CharacterScreen::OnNothingToUpgrade});
        m_WeaponButton->SetListener({this, &CharacterScreen::OnWeapon});
        m_EquipBest->SetListener({this, &CharacterScreen::OnEquipBest});
        m_CombineButton->SetListener({this, &CharacterScreen::OnCombine});
        m_Gems->Clicked.add({this, &CharacterScreen::OnGemClicked});
        m_Gems->FilterChanged.add({this, &CharacterScreen::Refresh});
    }

    void OnShow(bool) override
    {
        Follow(Service<CharacterInventoryService>().EquipmentChanged, {this, &CharacterScreen::Refresh});
    }
    void OnStackChange(bool visible, int positionFromTop) override
    {
        if (!visible || positionFromTop != 0)
            return;
        Refresh(); // what was above it may have changed anything
        eng::detach(LookAt(GetSpareJewels()));
    }
    void OnHide(bool, bool) override { MarkAsSeen(GetSpareJewels()); }

    std::vector<int> GetSpareJewels() const
    {
        std::vector<int> uids;
        for (const GemInventoryItem* gem : Service<CharacterInventoryService>().GetSpareGems())
            uids.push_back(gem->ItemUID());
        return uids;
    }
    /// Only at those that lie there now: the player may have left by the end, and found others.
    eng::Task<> LookAt(std::vector<int> jewels)
    {
        co_await eng::delay(2, eng::Clock::Real, eng::life(*this));
        if (MarkAsSeen(jewels) && isRunning())
            Refresh();
    }
    bool MarkAsSeen(const std::vector<int>& jewels) const // whether any was new
    {
        auto& news = Service<MiniNotificationService>();
        bool hadAny = false;
        for (const int jewel : jewels) {
            hadAny |= news.HasNewInventoryItem(jewel);
            news.RemoveNewItem(jewel);
        }
        return hadAny;
    }

    void Refresh()
    {
        auto& gear = Service<CharacterInventoryService>();
        if (m_ShownSet != gear.GetEquipmentSet())
            m_PowerUpgradeWidget->SetPowerSilent(); // another set is no progress
        m_ShownSet = gear.GetEquipmentSet();
        const auto& character = Service<ICharacterService>();
        eng::detach(LoadSprite(m_CharacterImage, character.GetEquippedCharacter()->m_MainSprite));
        ShowWeapon();
        m_QuickUpgrade->setInteractable(gear.AnyEquipmentUpgradeAvailable());
        m_EquipBest->setInteractable(!Service<BestGems>().Plan().empty());
        const bool canCombine = !GemForge(Context()).GetCombinableGems().empty();
        m_CombineButton->setInteractable(canCombine);
        m_CombineNotification->setActive(canCombine);
        std::vector<int> gems = GetSpareJewels();
        const bool hasGems = !gems.empty();
        const size_t shown = m_Gems->SetGems(std::move(gems)).size();
        m_EquipBest->object().setActive(hasGems);
        m_NoGems->setTerm(hasGems ? "GEAR_NO_OTHER_GEMS" : "HEROES_NO_GEMS"); // the filter shows one piece's
        m_NoGemsGroup->setActive(shown == 0);
        constexpr size_t OneRow = 7;
        m_FewGemsGroup->setActive(shown > 0 && shown <= OneRow);
    }

    void ShowWeapon()
    {
        auto& cards = Service<CardService>();
        const UnitInventoryItem* weapon = cards.GetCard(cards.GetEquipped());
        m_WeaponFrame->object().setActive(weapon);
        if (!weapon)
            return;
        m_WeaponFrame->setHue(weapon->GetRarity()->Hue);
        eng::detach(LoadSprite(m_WeaponImage, weapon->GetSettings()->ItemIcon()));
        m_WeaponDamage->SetText(
            FlyOverDamageFormatter::Format(eng::nearest(Service<IUpgradeAdvisor>().GetWeaponDamage())));
    }

    void OnWeapon()
    {
        auto& cards = Service<CardService>();
        Sceneries().Show(m_WeaponsScenery, {CardItem(cards.GetUnitSettingsID(cards.GetEquipped()))});
    }
    void OnGemClicked(GemItemWidget& gem)
    {
        CharacterGemItemEquipScreenData data;
        data.Slot = Service<CharacterInventoryService>().GetGem(gem.GetGem())->GetEquipSlot();
        data.SelectedGem = gem.GetGem();
        Sceneries().Show(Settings<GameScenerySettingCollection>().CharacterGemItemEquipScreen, {data});
    }
    void OnEquipBest()
    {
        const auto tellChange = Service<IUpgradeAdvisor>().Remember();
        Service<BestGems>().Equip();
        Service<IFlyOverManager>().HintIfAny(tellChange());
    }
    void OnCombine() { Sceneries().Show(m_GemCombineScenery); }

    void OnNothingToUpgrade() { Service<IFlyOverManager>().Hint(m_NothingToUpgradeText.GetTranslation()); }
    void OnQuickUpgrade() { eng::detach(QuickUpgrade()); }
    eng::Task<> QuickUpgrade()
    {
        auto& gear = Service<CharacterInventoryService>();
        const eng::Handle<CharacterScreen> self(this);
        const CharacterInventoryService::QuickUpgradeResult result = gear.GetQuickUpgradeCost();
        const auto& advisor = Service<IUpgradeAdvisor>();
        std::string question = m_QuickUpgradeText.GetTranslationFormatted(eng::countForPlayer(result.Coins),
            eng::countForPlayer(static_cast<double>(result.Power)), advisor.DescribeQuickUpgrade());
        if (const auto better = advisor.GetBetterThanQuickUpgrade())
            question
                += "\n" + m_BetterBuyText.GetTranslationFormatted(better->Name, better->Level, better->Gain);
        const bool agreed = co_await AskPlayer(Sceneries(), m_ConfirmScenery, question);
        if (self && agreed)
            gear.QuickUpgrade();
    }

    ISceneryService& Sceneries() const { return Service<ISceneryService>(); }
};

} // namespace Corvane
