#pragma once

#include "offers/segments/UserSegmentSettings.h"

namespace Corvane {

/// Which groups the player belongs to.
class IUserSegmentation : public virtual Locatable {
public:
    /// The present tier of each segment that is on.
    virtual std::vector<UserSegmentTierSettingId> CurrentTiers() const = 0;
    virtual bool IsInAllActiveSegments(const std::vector<UserSegmentTierSettingId>& tiers) const = 0;
    virtual bool IsInAllSuperUserSegments(const std::vector<SuperUserSegmentSettingId>& segments) const = 0;
    virtual std::string GetUserSuperSegment() const = 0; // the first one's name; "U_?" without any
};

} // namespace Corvane
