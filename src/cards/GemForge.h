#pragma once

#include "cards/gems/GemSetting.h"
#include "inventory/RewardInfo.h"

#include <optional>

namespace Corvane {

class CharacterEquipData;
class GemInventoryItem;
class IContext;
class IInventoryController;
class JewelerSetting;

/// Melts gems into others: five into a better one, one into another kind, or a few at the jeweller's risk.
/// Gems in sockets and those that the player has locked are never touched.
class GemForge {
public:
    explicit GemForge(IContext& context); // keep it as long as a screen at most

    bool IsLoose(int uid) const { return FindLoose(uid); } // in no socket, and not locked

    using Gems = std::vector<const GemInventoryItem*>;
    Gems GetMeltableGems() const; // all but those of the last rarity, also those in use; by rarity and age
    /// Each group is of one slot and rarity, and at least five. Those that would be better in a socket are
    /// spared.
    std::vector<Gems> GetCombinableGems() const;
    static size_t CountMelted(const Gems& group); // of such a group: the last few may be left over
    RewardInfo CombineAllGems(); // every five of a group become one of the next rarity

    /// What the jeweller takes for refining it; none while he doesn't.
    std::optional<InventoryItemCreateData> GetRefineCost(int uid) const;
    /// Into another kind of the same rarity and slot, for the jeweller's price. None: nothing has changed.
    std::optional<RewardInfo> RefineGem(int uid);

    static float GetJewelerySuccessRate(size_t gemCount); // 2 to 5 gems
    struct Attempt {
        bool Success = false; // else the gems are lost, unless nothing could have come of them
        RewardInfo Reward;
    };
    /// Gems of one rarity and slot for a better one, perhaps.
    Attempt JeweleryCombineGems(const std::vector<int>& uids);

private:
    Gems GetLooseGems(EquipmentSlotType slot) const;
    struct Wanted {
        RaritySettingId Rarity;
        EquipmentSlotType Slot;
        ItemSettingsID NotThis;
    };
    ItemSettingsID FindKind(const Wanted& wanted) const; // by chance; empty when no kind of gem fits
    static RaritySettingId NextRarity(const RaritySettingId& rarity);
    std::optional<RewardInfo> Melt(const std::vector<int>& uids, const Wanted& wanted, const ItemList& price);
    const GemInventoryItem* FindLoose(int uid) const;
    void Sort(RewardInfo& gems) const;

    IContext& m_Context;
    IInventoryController& m_Inventory;
    const CharacterEquipData& m_CharacterEquipData;
    const JewelerSetting& m_Settings;
};

} // namespace Corvane
