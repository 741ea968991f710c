#pragma once

#include "castle/buildings/BuildingIds.h"
#include "core/Locatable.h"

namespace Corvane {

/// For VIP passes that let buildings yield more.
class IVendorBonusSettings : public virtual Locatable {
public:
    virtual float GetProductionBonus(const ResourcesVendorSettingId& vendor) const
        = 0; // 0.25: a quarter more
};

} // namespace Corvane
