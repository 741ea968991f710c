#pragma once

#include "core/Messages.h"
#include "framework/IActivate.h"
#include "framework/UsesContext.h"
#include "inventory/InventoryItemCreateData.h"
#include "inventory/InventorySource.h"
#include "shop/ShopIds.h"
#include "shop/ShopProductPriceTier.h"
#include "userdata/DataModule.h"
#include "userdata/IUser.h"

namespace Corvane {

class UnfinishedRunData final : public DataModule {
    DESCRIBED(UnfinishedRunData, DataModule)
public:
    FIELD(ItemList, Price); // that may still come back
    FIELD(ItemList, Extras); // the same, but counted as spent: what was bought for the battle
    FIELD(InventorySource, Source); // of the price
    FIELD(bool, IsNearlyLost) = false; // when it was last saved
    FIELD(bool, HasBeatenWave) = false; // the same

    /// Whether the price comes back if the game's end breaks the run off now.
    bool IsRefundable() const { return !IsNearlyLost && !HasBeatenWave; }

    SavedSlot Slot() const override { return {"Run", 1}; }
};

/// What the run that goes on has cost. It comes back unless a stage is won or lost for it: after a run that
/// failed at once, and at the next start when the game's end broke the run off. But not from a battle that
/// was nearly lost by then: closing the game is no way out of a defeat. Nor from one whose first wave was
/// beaten: what the player did in it counts, and would cost nothing.
class UnfinishedRun final : public IActivate, public IUserSerialization, public UsesContext {
public:
    /// False: the player has too little, and nothing has changed.
    bool Begin(const ItemList& price, const InventorySource& source);
    void Spend(); // a stage is won, or the wall has fallen
    void End(); // gives back what wasn't spent

    /// The price leaves the player or comes back: nothing is spent or earned by that yet.
    bool IsMovingPrice() const { return m_IsMovingPrice; }

    /// Of the run that the game's last end broke off, until another one begins.
    bool WasNearlyLost() const { return UserData<UnfinishedRunData>().IsNearlyLost; }

private:
    eng::Task<> SetupBeforeActivate(const DependencyLocator& dataDelivery) override;
    void Activate() override;
    void OnBeforeSerialize() override;
    void OnSold(const ShopProductSettingsId& product, const ShopProductPriceTier& price);

    bool m_IsMovingPrice = false;
};

namespace RunMessages {
/// What the run has cost can't come back any more.
inline const MessageChannel<const ItemList&> PRICE_SPENT("PRICE_SPENT", 1);
} // namespace RunMessages

} // namespace Corvane
