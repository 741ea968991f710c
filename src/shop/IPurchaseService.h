#pragma once

#include "core/Messages.h"
#include "inventory/RewardInfo.h"
#include "shop/IStoreWrapper.h"
#include "shop/ShopIds.h"
#include "shop/ShopProductSettings.h"

namespace Corvane {

/// What a product costs the next time.
struct ProductOffer {
    const ShopProductPriceTier* Tier = nullptr; // none: it can't be bought now
    eng::DateTime ResetTime; // local: when its prices begin anew. The smallest: they don't, or it's for sale
};

/// How far the player has gone through a product's prices.
struct PriceTierProgress {
    int Bought = 0;
    int Count = 0; // of purchases until the prices end. 0: there is no end
    bool IsSoldOut() const { return Count > 0 && Bought >= Count; }
};

/// When players are asked whether they are sure.
enum class Question {
    AsChosen, // by their own switch; for some currencies always
    Always,
};

/// What a product is bought for in one place of the game, beside the items that it always brings.
struct ProductUse {
    /// Called in the step that takes the price: nothing is sold once its owner is gone.
    eng::Callback<> Give{};
    // For the question whether the player is sure; the product's own stand in for what is empty.
    ItemList Items{};
    eng::AssetAddress Icon{};
    std::string Name{}, Description{};
    Question Asks = Question::AsChosen;
};

/// Sells products: everything that players pay for and that isn't an upgrade.
class IPurchaseService : public virtual Locatable {
public:
    enum class Videos {
        Ready, // one must have been loaded
        Assumed, // for buttons that are shown before
    };
    /// Whether it is on show: it's meant for this player, and what it's paid with exists on this device.
    virtual bool IsOffered(const ShopProductSettingsId& product) const = 0;
    /// The price that the player would pay now, and can.
    virtual ProductOffer CanBuyProduct(
        const ShopProductSettingsId& product, Videos videos = Videos::Ready) const
        = 0;
    /// The price to show, whether or not it can be paid; after the last one that stays. None for a product
    /// that isn't sold.
    virtual const ShopProductPriceTier* GetPriceInfo(const ShopProductSettingsId& product) const = 0;
    virtual PriceTierProgress GetNumberOfPriceTiers(const ShopProductSettingsId& product) const = 0;
    /// The store hasn't said yet what came of its last purchase: until then it can't be bought again.
    virtual bool IsUnderWay(const ShopProductSettingsId& product) const = 0;

    /// Whether the player wants to be asked before paying so much: for some currencies always.
    virtual bool IsConfirmationWanted(const ItemList& price) const = 0;
    /// Asks, where that is wanted: for all prices of things that are no products. `what`: is paid for.
    virtual eng::Task<bool> Confirm(ItemList price, std::string what, Question question) const = 0;

    /// Asks the player where that is wanted, takes the price, gives the product and shows what it brought.
    /// Price and product are saved together. One purchase of a product at a time: the second one is None.
    virtual eng::Task<PurchaseStatus> BuyShopProduct(ShopProductSettingsId product, ProductUse use = {}) = 0;

    /// The player is being asked whether to buy it, or pays: what it brings mustn't change now.
    virtual bool IsBeingBought(const ShopProductSettingsId& product) const = 0;

    struct Purchase {
        PurchaseStatus Status = PurchaseStatus::None;
        RewardInfo Reward;
    };
    /// The same without any screen, for a price of the product that the caller has chosen.
    virtual eng::Task<Purchase> ProcessPurchase(
        ShopProductSettingsId product, const ShopProductPriceTier* priceTier)
        = 0;

    // For features whose products follow a time of their own. The caller saves.
    virtual void SetProductPriceTier(const ShopProductSettingsId& product, int tier, eng::DateTime endTime)
        = 0;
    virtual void RemoveProductTierResetTime(const ShopProductSettingsId& product) = 0; // begins anew

    struct PriceLabel {
        PriceLabel() = default;
        PriceLabel(const eng::AssetAddress& icon, const std::string& text)
            : Icon(icon)
            , Text(text)
        {
        }
        explicit PriceLabel(const InventoryItemCreateData& item)
            : Icon(item.Sid->ItemIcon())
            , Text(std::to_string(item.Count))
            , Item(item)
        {
        }

        eng::AssetAddress Icon; // may be empty
        std::string Text;
        InventoryItemCreateData Item; // what it asks for; empty where that is no item
    };
    /// That of a product; while it's sold out, the time until it is back.
    virtual PriceLabel GetPriceLabel(const ShopProductSettingsId& product) const = 0;
    /// All that it takes, where there is room: each kind of items, and the video on top.
    virtual std::vector<PriceLabel> GetPriceLabels(const ShopProductSettingsId& product) const = 0;

    /// Prices, or what can be bought: told once a frame at most. Widgets that come and go with their screen
    /// compare the number of changes instead, as long as they are shown.
    eng::Notice<> ProductsChanged;
    virtual int CountChanges() const = 0;
    virtual void TellChange() = 0; // at the end of this frame
    /// The player gets a product, perhaps long after paying for it. Who sells it marks that now, into the
    /// same save.
    eng::Notice<const ShopProductSettingsId&> Delivered;
    /// Right after it, unless it's a present of the store: for those who count what players buy.
    eng::Notice<const ShopProductSettingsId&, const ShopProductPriceTier&> Sold;
};

namespace PurchaseMessages {
// Every purchase that has begun, however it ended.
inline const MessageChannel<const ShopProductPriceTier&, PurchaseStatus> PURCHASES_UPDATED(
    "PURCHASES_UPDATED", 53);
inline const MessageChannel<const ShopProductSettingsId&, const ShopProductPriceTier&, PurchaseStatus>
    PURCHASES_UPDATED_PRODUCT("PURCHASES_UPDATED_PRODUCT", 54);
// One that was paid while nobody waited for it has been delivered.
inline const MessageChannel<const ShopProductSettingsId&> PENDING_IAP_PROCESSED("PENDING_IAP_PROCESSED", 56);
} // namespace PurchaseMessages

} // namespace Corvane
