#include "cards/GemTexts.h"

#include "cards/CharacterInventoryService.h"
#include "framework/IContext.h"
#include "inventory/items/EquipmentInventory.h"
#include "inventory/items/GemInventory.h"
#include "settings/units/BaseUnitSetting.h"

#include <algorithm>

namespace Corvane {

std::string GetGemName(IContext& context, const GemInventoryItem& gem)
{
    const EquipmentInventoryItem* gear
        = context.Services().Require<CharacterInventoryService>()->GetEquipment(gem.GetEquipSlot());
    const RaritySettingId rarity = gem.GetRarity();
    return context.Settings().Require<GemSettingCollection>()->GemNameTemplate.GetTranslationFormatted(
        gear ? gear->GetSettings()->GetItemName() : eng::nameOf(gem.GetEquipSlot()),
        rarity.IsValid() ? rarity->RarityName.GetTranslation() : "", gem.GetSettings()->GetItemName());
}

namespace {

/// The sums of one kind's attributes, in the order in which they were met.
struct GemSum {
    const GemSetting* Kind;
    const GemRarityInfo* First; // tells whom they reach
    ItemAttributes Sums;

    void Add(const ItemAttributes& attributes)
    {
        for (const ItemAttribute& attribute : attributes) {
            const auto known = std::ranges::find(Sums, attribute.Sid, &ItemAttribute::Sid);
            if (known == Sums.end())
                Sums.push_back(attribute);
            else
                known->V += attribute.V;
        }
    }
    std::string Describe() const
    {
        std::string text;
        for (const ItemAttribute& sum : Sums)
            text += (text.empty() ? "" : ", ")
                + sum.Sid->GetLongDescription(sum.Sid->GetDisplayPower(sum.V), 1);
        return First->IsUnitGroup() && First->UnitId.IsValid() ? First->UnitId->GetItemName() + ": " + text
                                                               : text;
    }
};

} // namespace

std::vector<std::string> DescribeEquippedGems(const CharacterInventoryService& gear)
{
    std::vector<GemSum> sums;
    for (const EquipmentSlotType slot : AllEquipmentSlots)
        for (const int uid : gear.GetEquippedGems(slot)) {
            const GemInventoryItem* gem = gear.GetGem(uid);
            const auto* kind = gem ? gem->GetSettings<GemSetting>() : nullptr;
            if (!kind)
                continue;
            auto sum = std::ranges::find(sums, kind, &GemSum::Kind);
            if (sum == sums.end())
                sum = sums.insert(sum, {kind, &gem->GetGemRarityInfo(), {}});
            sum->Add(gem->GetGemRarityInfo().ItemAttributeData);
        }
    std::ranges::sort(sums, {}, [](const GemSum& sum) { return sum.Kind->m_SortingIndex; });
    std::vector<std::string> texts;
    for (const GemSum& sum : sums)
        texts.push_back(sum.Describe());
    return texts;
}

} // namespace Corvane
