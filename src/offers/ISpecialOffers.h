#pragma once

#include "core/Locatable.h"
#include "engine/data/DateTime.h"
#include "engine/tasks/Task.h"
#include "shop/ShopIds.h"

namespace Corvane {

/// What is on offer for a while, for features whose things are sold there.
class ISpecialOffers : public virtual Locatable {
public:
    /// Local time. The smallest: it doesn't run; the largest: it has no end.
    virtual eng::DateTime GetEndTime(const SpecialOfferSettingID& offer) const = 0;
    virtual eng::Task<> ShowOffer(SpecialOfferSettingID offer) = 0; // and ends when the player has left it
};

} // namespace Corvane
