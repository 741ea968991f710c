/*
 * Chooses which piece of gear a gem fits and keeps that choice in ID.z. The gem's setting and
 * rarity together give the slots that are allowed, and creation and both setters pick from these.
 */
#include "inventory/items/GemInventory.h"

#include "engine/base/Log.h"
#include "engine/data/Random.h"

namespace Corvane {

namespace {

// Needs at least one slot to draw from, so both callers test for an empty list first.
EquipmentSlotType AnyOf(const std::vector<EquipmentSlotType>& slots)
{
    return slots[eng::sharedRandom().range(size_t(0), slots.size())];
}

} // namespace

const GemRarityInfo& GemInventoryItem::GetGemRarityInfo() const
{
    return SettingsID<GemSetting>(Sid.GetGuid())->GetRarityInfo(Rid);
}

std::vector<EquipmentSlotType> GemInventoryItem::FittingSlots() const
{
    using enum EquipmentSlotType;
    const GemRarityInfo& info = GetGemRarityInfo();
    // AllEquipSlots wins over the list in AvailableSlots. The result is a copy, which callers may
    // shorten.
    return info.AllEquipSlots ? std::vector{Head, Chest, Boots, Neck, Gloves, Ring} : info.AvailableSlots;
}

std::string GemInventoryItem::Describe() const
{
    return "Gem: " + Sid.ToString() + " in rarity " + Rid.ToString();
}

void GemInventoryItem::OnCreated(const InventoryItemCreateData& data)
{
    // The rarity has to be set first, since FittingSlots looks up its info through Rid.
    Rid = data.Rid;
    if (const auto slots = FittingSlots(); !slots.empty())
        ID.z = static_cast<int>(AnyOf(slots));
}

void GemInventoryItem::SetSlotType(EquipmentSlotType slot)
{
    const auto slots = FittingSlots();
    if (std::find(slots.begin(), slots.end(), slot) != slots.end())
        ID.z = static_cast<int>(slot);
    else
        eng::logError(Describe() + " doesn't support slot type " + eng::nameOf(slot));
}

void GemInventoryItem::SetRandomSlotTypeExclude(EquipmentSlotType excluded)
{
    auto slots = FittingSlots();
    // Head and Ring without Ring leave Head; Ring alone leaves nothing, and the gem keeps its
    // slot.
    std::erase(slots, excluded);
    if (slots.empty())
        eng::logError(Describe() + " doesn't support different slot type than " + eng::nameOf(excluded));
    else
        ID.z = static_cast<int>(AnyOf(slots));
}

bool GemInventoryItem::operator<(const GemInventoryItem& other) const
{
    // ID.x counts just between gems of equal rarity order and equal slot.
    return std::tuple(Rid->SortOrder, ID.z, ID.x) < std::tuple(other.Rid->SortOrder, other.ID.z, other.ID.x);
}

} // namespace Corvane
