#pragma once

#include "abilities/attributes/IAttributeSource.h"
#include "cards/EquipmentSetting.h"
#include "cards/GemMove.h"
#include "core/Lifecycle.h"
#include "framework/UsesContext.h"
#include "inventory/IInventoryController.h"
#include "inventory/InventoryIds.h"

#include <optional>
#include <span>

namespace Corvane {

class EquipmentInventoryItem;
class GemInventoryItem;

/// What the character wears: a piece of gear in each slot, with its level and its gems. The player switches
/// between six sets of gems.
class CharacterInventoryService final : public IStarteableWithContext,
                                        public IAttributeSource,
                                        public UsesContext {
public:
    void OnStart(IContext& context) override;

    eng::Notice<> EquipmentChanged; // gear, gems or the set

    // --- gear
    const EquipmentInventoryItem* GetEquipment(EquipmentSlotType slot) const; // none in an empty slot
    int GetEquipmentLevel(EquipmentSlotType slot) const; // 0 as well
    ItemList GetEquipUpgradeCost(EquipmentSlotType slot) const; // coins, then scrolls; empty without gear
    bool CanUpgrade(EquipmentSlotType slot) const;
    bool AnyEquipmentUpgradeAvailable() const;
    bool TryToUpgrade(EquipmentSlotType slot); // false: too little to pay with, and nothing has changed

    /// Spends what there is on all pieces in turn, at most 20 levels for each.
    void QuickUpgrade();
    struct QuickUpgradeResult {
        int Coins = 0;
        int64_t Power = 0; // that it adds
        std::vector<std::pair<EquipmentSlotType, int>> Levels{}; // the same
    };
    QuickUpgradeResult GetQuickUpgradeCost() const; // what it would do now

    // --- sets
    EquipmentSetType GetEquipmentSet() const;
    bool IsSetPurchased(EquipmentSetType type) const; // the last two are opened by items
    void ChangeEquipmentSet(EquipmentSetType type); // who asks checks that it's open

    // --- gems, by their items' ids, in the selected set
    bool IsExtraSocketPurchased(EquipmentSlotType slot) const;
    std::vector<int> GetEquippedGems(EquipmentSlotType slot) const; // -1 in an empty socket
    bool IsEquipmentFull(EquipmentSlotType slot) const;
    int GetEquipmentScore(EquipmentSlotType slot) const; // by the rarities of its gems
    static int GetScore(const GemInventoryItem& gem); // what it adds to that
    static bool IsAtLeast(const GemInventoryItem& gem, const GemInventoryItem& other); // as rare
    RaritySettingId GetEquipmentRarity(EquipmentSlotType slot) const; // that this score reaches
    const GemInventoryItem* GetGem(int uid) const; // none for what is no gem
    /// Those that aren't in the selected set, the best ones first; all of them without a slot.
    std::vector<const GemInventoryItem*> GetSpareGems(std::optional<EquipmentSlotType> slot = {}) const;
    std::string GetGemEquippedSetsLabel(int uid) const; // "A C"; empty for one that no set has
    void ToggleLock(int uid); // locked gems are never melted
    bool IsBetterGemEquipped(int uid) const; // of its kind, or as good, in its slot
    /// Whether it may take the place of that one. A slot takes each kind only once.
    bool CanReplaceGem(int uid, int replacedUid) const;

    enum class EquipResult {
        Equipped,
        Replaced, // one of the same kind and rarity
        ReplacedWorse,
        NotBetter, // than that of the same kind in its slot, of which there is only one; nothing has changed
        Full, // no more has this
    };
    EquipResult TryToEquipGem(int uid);
    void ReplaceGem(int uid, int replacedUid);
    void PutGems(std::span<const GemMove> moves);
    void RemoveGem(int uid);

private:
    void AddAttributes(IRegisterGroupAttributes& player) const override;
    void OnUnlockItemChanged(const ItemPointer& item, ItemChangeStatus status, int countDiff);
    EquipmentInventoryItem* FindEquipment(EquipmentSlotType slot) const;
    struct GearPlan { // levels to come, and what they cost together: coins first
        struct Piece {
            EquipmentInventoryItem* Gear;
            int Levels;
        };
        std::vector<Piece> Pieces;
        ItemList Price;
    };
    GearPlan PlanQuickUpgrade() const;
    bool Upgrade(const GearPlan& plan);
    bool PutGem(const GemInventoryItem& gem, int replacedUid); // false: that one isn't there
    void GemsChanged();
};

} // namespace Corvane
