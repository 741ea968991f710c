#pragma once

#include "core/Locatable.h"

#include <optional>
#include <string_view>

namespace Corvane {

class IFeatureFlagProvider : public virtual Locatable {
public:
    /// None when this provider has no opinion on the flag.
    virtual std::optional<bool> TryGet(std::string_view flag) const = 0;
};

} // namespace Corvane
