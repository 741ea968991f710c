#include "cards/GemTexts.h"

#include "cards/CharacterInventoryService.h"
#include "framework/IContext.h"
#include "inventory/items/EquipmentInventory.h"
#include "inventory/items/GemInventory.h"

#include <algorithm>

namespace Corvane {

std::string GetGearName(IContext& context, const GemInventoryItem& gem)
{
    const EquipmentInventoryItem* gear
        = context.Service<CharacterInventoryService>().GetEquipment(gem.GetEquipSlot());
    return gear ? gear->GetSettings<EquipmentSetting>()->GetItemName()
                : std::string(eng::nameOf(gem.GetEquipSlot()));
}

std::string GetGemName(IContext& context, const GemInventoryItem& gem)
{
    const RaritySettingId rarity = gem.GetRarity();
    return context.Settings().Require<GemSettingCollection>()->GemNameTemplate.GetTranslationFormatted(
        GetGearName(context, gem), rarity.IsValid() ? rarity->RarityName.GetTranslation() : "",
        gem.GetSettings()->GetItemName());
}

namespace {

/// Adds up the attributes, in the order in which they were met.
void Add(ItemAttributes& sums, const ItemAttributes& attributes)
{
    for (const ItemAttribute& attribute : attributes) {
        const auto known = std::ranges::find(sums, attribute.Sid, &ItemAttribute::Sid);
        if (known == sums.end())
            sums.push_back(attribute);
        else
            known->V += attribute.V;
    }
}

} // namespace

std::vector<GemCumulativeDescription> DescribeEquippedGems(const CharacterInventoryService& gear)
{
    struct Sum {
        const GemSetting* Kind;
        GemRarityInfo Info; // of the first one, with the attributes of all
    };
    std::vector<Sum> sums;
    for (const EquipmentSlotType slot : AllEquipmentSlots)
        for (const int uid : gear.GetEquippedGems(slot)) {
            const GemInventoryItem* gem = gear.GetGem(uid);
            const auto* kind = gem ? gem->GetSettings<GemSetting>() : nullptr;
            if (!kind)
                continue;
            const auto sum = std::ranges::find(sums, kind, &Sum::Kind);
            if (sum == sums.end())
                sums.push_back({kind, gem->GetGemRarityInfo()});
            else
                Add(sum->Info.ItemAttributeData, gem->GetGemRarityInfo().ItemAttributeData);
        }
    std::ranges::sort(sums, {}, [](const Sum& sum) { return sum.Kind->m_SortingIndex; });
    std::vector<GemCumulativeDescription> texts;
    for (const Sum& sum : sums)
        texts.push_back({sum.Kind, sum.Info.GetFullDescription(sum.Kind->m_GemDescription)});
    return texts;
}

} // namespace Corvane
