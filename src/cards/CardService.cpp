/*
 * Applies the rules for the player's cards on top of the inventory, where a card is an item whose
 * count is its pieces, with a level and an unlocked flag beside it. OnStart has to come first: it
 * adds an empty card for each unit that lacks one, so that later lookups find it, and then listens
 * to changes of unit items. A change to an existing card is written to the item and reported with
 * ItemChanged; messages for upgrades and unlocking follow after that.
 */
#include "cards/CardService.h"

#include "cards/CardData.h"
#include "cards/CardMessages.h"
#include "cards/CharacterEquipData.h"
#include "cards/estimates/DamageASecond.h"
#include "device/IDebugService.h"
#include "framework/IContext.h"
#include "framework/RegisterService.h"
#include "inventory/InventoryController.h"
#include "inventory/Invest.h"
#include "inventory/items/TokenSettings.h"
#include "inventory/items/UnitInventory.h"

#include <algorithm>

namespace Corvane {

namespace {

const RegisterService<CardService> Registered;

} // namespace

void CardService::AddMissingCards(IContext& context)
{
    auto& inventory = context.Service<InventoryController>();
    for (const UnitSettingId& unit : context.Settings<UnitsSettingCollection>().GetAllSettingIds())
        if (const ItemSettingsID id(unit.GetGuid()); !inventory.HasItem(id))
            inventory.GetUserInventory().AddItem({id, 0});
}

void CardService::OnStart(IContext& context)
{
    // Comes before the handler is registered, so OnCardChanged isn't called for these empty cards.
    AddMissingCards(context);
    auto& inventoryController = Service<IInventoryController>();
    if (const int weapon = UserData<CardData>().GetEquippedCard(); weapon >= 0) // a new player's
        UserData<CharacterEquipData>().InitWeaponEquip(weapon);
    inventoryController.RegisterCategoryChange(ItemCategory::Unit, {this, &CardService::OnCardChanged});
    if (auto* debug = context.Services().Get<IDebugService>()) {
        debug->AddCommand(
            {"level", "raises a card by some levels, without a price: level 5 Items/Units/Archer",
                [this](const std::string& order) { LevelUpUnit_Debug(order); }});
        debug->AddCommand({"pieces", "takes all pieces of a card away: pieces Items/Units/Archer",
            [this](const std::string& order) { SetAllToZero_Debug(order); }});
    }
}

void CardService::OnCardChanged(const ItemPointer& item, ItemChangeStatus status, int change)
{
    if (status != ItemChangeStatus::IncreasedCount && status != ItemChangeStatus::NewItem)
        return;
    TakeBackIfClosed(*item, change);
    const auto* unit = item->GetSettings<BaseUnitSetting>();
    // GetEquipped is below 0 only when the saved weapon isn't unlocked and the default one has no
    // card; a new weapon then fills the gap.
    if (status == ItemChangeStatus::NewItem && unit && unit->CanEquip() && GetEquipped() < 0)
        Equip(item->ItemUID());
}

/// Only what comes now: pieces from before were won when live settings or another version had opened the
/// card.
void CardService::TakeBackIfClosed(const InventoryItem& item, int pieces)
{
    UnitInventoryItem* card = Find(item.ItemUID());
    if (!card || card->IsAvailable() || pieces < 1)
        return;
    eng::logError("The card of " + card->GetSettingsID().ToString() + " can't be had yet: it gets none of "
        + std::to_string(pieces) + " pieces");
    // The count already holds the new pieces: 12 after 5 came goes back to 7.
    card->SetCount(std::max(card->GetCount() - pieces, 0));
    Service<IInventoryController>().ItemChanged(*card);
}

// --- asking

UnitInventoryItem* CardService::Find(int itemUid) const
{
    // The cast gives null for no item as well as for one of another class, so callers need a
    // single check.
    return dynamic_cast<UnitInventoryItem*>(Service<IInventoryController>().GetItem(itemUid).get());
}

const UnitInventoryItem* CardService::GetCard(int itemUid) const
{
    return Find(itemUid);
}

const UnitInventoryItem* CardService::GetCard(const UnitSettingId& unit) const
{
    return dynamic_cast<const UnitInventoryItem*>(
        Service<IInventoryController>().GetFirstItemByID(ItemSettingsID(unit.GetGuid())).get());
}

UnitSettingId CardService::GetUnitSettingsID(int itemUid) const
{
    // Needs the uid of an existing card, as the result of GetCard is used at once.
    return UnitSettingId(GetCard(itemUid)->GetSettingsID().GetGuid());
}

bool CardService::IsUnlocked(int itemUid) const
{
    const UnitInventoryItem* card = GetCard(itemUid);
    return card && card->IsUnlocked();
}

bool CardService::IsUnlocked(const UnitSettingId& unit) const
{
    const UnitInventoryItem* card = GetCard(unit);
    return card && card->IsUnlocked();
}

std::vector<const UnitInventoryItem*> CardService::AllCards() const
{
    std::vector<const UnitInventoryItem*> cards;
    for (const ItemPointer& item : Service<IInventoryController>().GetItems(ItemCategory::Unit))
        if (item->GetSettings<BaseUnitSetting>())
            cards.push_back(static_cast<const UnitInventoryItem*>(item.get()));
    return cards;
}

std::vector<int> CardService::GetCompleteCardList(UnitCardType cardType, Unlocked which) const
{
    std::vector<int> uids;
    for (const UnitInventoryItem* card : AllCards()) {
        // NotYet turns the question round and lists the units that can't be unlocked; any other
        // value lists those that can, and Only keeps just the unlocked ones of these.
        const auto& unit = *card->GetSettings<BaseUnitSetting>();
        if (unit.m_CardType == cardType && unit.m_ItemEnabledLibrary
            && unit.m_CanBeUnlocked == (which != Unlocked::NotYet)
            && (which != Unlocked::Only || card->IsUnlocked()))
            uids.push_back(card->ItemUID());
    }
    // The uid settles equal places, so the order is the same each time: uids 7, 9, 8 with places
    // 2, 1, 1 become 8, 9, 7.
    std::ranges::sort(
        uids, {}, [this](int uid) { return std::pair(GetUnitSettingsID(uid)->LibraryIndex, uid); });
    return uids;
}

// --- the weapon

void CardService::Equip(int itemUid)
{
    UserData<CharacterEquipData>().SetEquippedWeapon(itemUid);
    UserData<CharacterEquipData>().Save();
    // Sent after the weapon is set and saved, so that whoever listens already finds the new one.
    Messages::Publish(CardMessages::WEAPON_CHOSEN);
}

int CardService::GetEquipped() const
{
    const int weapon = UserData<CharacterEquipData>().GetEquippedWeapon();
    if (IsUnlocked(weapon))
        return weapon;
    // It stays saved: perhaps only another version of the game has it.
    const UnitInventoryItem* first = GetCard(Settings<UnitsSettingCollection>().m_DefaultWeaponId);
    // The default is given even while it's locked; -1 means that it has no card.
    return first ? first->ItemUID() : -1;
}

UnitSettingId CardService::GetBetterWeapon() const
{
    constexpr double Clearly = 1.25;
    const UnitInventoryItem* best = GetCard(GetEquipped());
    // With 100 now, a weapon needs more than 125. The margin counts only against the current
    // weapon: once 130 is chosen, 131 replaces it and 128 doesn't. Without a current weapon the
    // result is empty.
    double enough = best ? GetDamageASecond(Context(), *best) * Clearly : 0;
    UnitSettingId better;
    for (const int uid : GetCompleteCardList(UnitCardType::Weapon, Unlocked::Only))
        if (const double damage = GetDamageASecond(Context(), *GetCard(uid)); best && damage > enough) {
            enough = damage;
            better = GetUnitSettingsID(uid);
        }
    return better;
}

// --- levels

ItemList CardService::GetPrice(int itemUid) const
{
    const UnitInventoryItem* card = GetCard(itemUid);
    const auto* unit = card ? card->GetSettings<BaseUnitSetting>() : nullptr;
    const UpgradePriceData* data = unit ? unit->GetPriceData(card->GetLevel()) : nullptr;
    if (!data)
        return {};
    // The card's own pieces stand first, and LevelUp relies on that for its message. An empty list
    // means that there is no price, not that the step is free.
    ItemList price{{card->GetSettingsID(), data->PuzzleRequired}};
    price.insert(price.end(), data->TotalCost.begin(), data->TotalCost.end());
    return price;
}

bool CardService::CanLevelUp(int itemUid) const
{
    const ItemList price = GetPrice(itemUid);
    return !price.empty() && Service<IInventoryController>().HasEnoughItems(price);
}

bool CardService::CanLevelUpAnyCard(std::optional<UnitCardType> ofKind) const
{
    // The highest level is asked about here because CanLevelUp looks only at the price, which goes
    // on after the last step. Without ofKind, a card's kind is compared with itself and fits.
    return std::ranges::any_of(AllCards(), [&](const UnitInventoryItem* card) {
        const auto& unit = *card->GetSettings<BaseUnitSetting>();
        return card->IsUnlocked() && unit.m_CardType == ofKind.value_or(unit.m_CardType)
            && !unit.ReachedMaxLevel(card->GetLevel()) && CanLevelUp(card->ItemUID());
    });
}

bool CardService::LevelUp(int itemUid)
{
    // Read before the raise, since it depends on the level. Invest gets both the price and the
    // raise; when it returns false, no message goes out.
    const ItemList price = GetPrice(itemUid);
    const auto rise = [&] {
        UnitInventoryItem& card = *Find(itemUid);
        card.SetLevel(card.GetLevel() + 1);
        Service<IInventoryController>().ItemChanged(card);
        return std::vector{Upgraded{UpgradeType::UNIT, card.GetSettingsID().ToString(), card.GetLevel()}};
    };
    if (price.empty() || !Invest(Context(), price, {"upgrades", "library"}, rise))
        return false;
    Messages::Publish(CardMessages::UNIT_UPGRADE, price.front().Sid);
    return true;
}

UnitInventoryItem& CardService::Require(const UnitSettingId& unit) const
{
    const UnitInventoryItem* card = GetCard(unit);
    if (!card)
        throw eng::Error(eng::ErrorKind::Argument, "there is no such card: " + unit.ToString());
    // Looked up again by its uid, because GetCard gives only a const card.
    return *Find(card->ItemUID());
}

void CardService::LevelUpUnit_Debug(const std::string& order)
{
    const auto [levels, unit] = ReadOrder<UnitSettingId>(order);
    UnitInventoryItem& card = Require(unit);
    const int highest = static_cast<int>(card.GetSettings<BaseUnitSetting>()->m_UpgradePriceData.size());
    // At level 3 of 5, an order of 5 leads to 5 and one of -4 to 1. The upper bound is at least 1,
    // because clamp needs its bounds in order and a unit may have no steps.
    const int wanted = std::clamp(card.GetLevel() + levels, 1, std::max(highest, 1));
    // Going down happens at once; going up is left to the loop, with a message for each level.
    card.SetLevel(std::min(card.GetLevel(), wanted));
    Service<IInventoryController>().ItemChanged(card);
    while (card.GetLevel() < wanted) { // each of them may open cards
        card.SetLevel(card.GetLevel() + 1);
        Service<IInventoryController>().ItemChanged(card);
        Messages::Publish(CardMessages::UNIT_UPGRADE, card.GetSettingsID());
    }
}

void CardService::SetAllToZero_Debug(const std::string& order)
{
    UnitSettingId unit;
    unit.setText(order);
    UnitInventoryItem& card = Require(unit);
    // Only the pieces go: the level and the unlocked flag stay.
    card.SetCount(0);
    Service<IInventoryController>().ItemChanged(card);
}

void CardService::UseUnlockToken(const UnitCardUnlockTokenSetting& token, int count)
{
    const ItemSettingsID unit(token.m_UnitSettingIdToUnlock.GetGuid());
    // Claimed first, as the reward tells the card's uid. If the card is already unlocked, the
    // claim is all that the token does.
    const RewardInfo pieces = Service<IInventoryController>().ClaimReward({{unit, count}});
    UnitInventoryItem* card = Find(pieces.GetFirstRewardUid());
    if (!card || card->IsUnlocked() || !card->IsAvailable())
        return;
    card->SetUnlocked(true);
    Service<IInventoryController>().ItemChanged(*card);
    Messages::Publish(CardMessages::UNIT_UNLOCK, unit);
}

} // namespace Corvane
