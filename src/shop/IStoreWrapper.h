#pragma once

#include "engine/tasks/Task.h"
#include "engine/types/Described.h"

#include <string>

namespace Corvane {

/// How a purchase ended. None: the player changed their mind. Deferred: somebody else has to agree first.
ENUMERATION(PurchaseStatus, None, Success, Failed, TimedOut, Deferred)

/// The platform's store, where players pay with money. It knows products by names of its own.
class IStoreWrapper : public virtual Locatable {
public:
    virtual bool CanBuyProduct(std::string_view storeProductId) const = 0; // it's ready, and sells that
    virtual std::string GetStorePrice(std::string_view storeProductId) const = 0; // as its players write it
    /// Ends when the store has answered. Throws when nobody knows whether the player has paid.
    virtual eng::Task<PurchaseStatus> PurchaseProduct(std::string storeProductId) = 0;
};

} // namespace Corvane
