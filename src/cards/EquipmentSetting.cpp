#include "cards/EquipmentSetting.h"

#include "engine/base/Log.h"
#include "settings/CheckedClass.h"

namespace Corvane {

namespace {

const NeededMembers<EquipmentSetting> Needed{"ItemAttributeData"};
const CheckedClass<EquipmentSettingCollection> Checked([](const EquipmentSettingCollection& gear) {
    Mistakes mistakes;
    for (const EquipmentSlotType slot : AllEquipmentSlots)
        if (std::ranges::find(gear.Slots, slot, &EquipmentSlotShop::SlotType) == gear.Slots.end())
            mistakes.push_back("has nothing in Slots for " + eng::nameOf(slot));
    return mistakes;
});

} // namespace

int EquipmentSetting::GetCoinCostAt(int level)
{
    constexpr int ReducedFrom = 26;
    if (level < 1)
        return 0;
    const int cost = 100 + 2 * level + 3 * level * (level - 1) / 2 - level / 2;
    return level < ReducedFrom ? cost : cost + 250 - 10 * level;
}

const EquipmentSlotShop* EquipmentSettingCollection::GetSlotShop(EquipmentSlotType slot) const
{
    for (const EquipmentSlotShop& shop : Slots)
        if (shop.SlotType == slot)
            return &shop;
    eng::logError(GetPath() + " has nothing for the slot " + eng::nameOf(slot));
    return nullptr;
}

std::optional<EquipmentSetType> EquipmentSettingCollection::GetEquipmentSetByUnlockItem(
    const ItemSettingsID& item) const
{
    if (item.IsEmpty())
        return {};
    if (item == UnlockItemSlotE)
        return EquipmentSetType::SetE;
    return item == UnlockItemSlotF ? std::optional(EquipmentSetType::SetF) : std::nullopt;
}

} // namespace Corvane
