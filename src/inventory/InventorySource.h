#pragma once

#include "engine/types/Described.h"

namespace Corvane {

/// Where items came from or went to; only analytics reads it.
struct InventorySource {
    DESCRIBED(InventorySource)
    FIELD(std::string, m_GroupName) = "UNDEFINED";
    FIELD(std::string, m_FeatureName) = "UNDEFINED";

    InventorySource() = default;
    InventorySource(std::string_view groupName, std::string_view featureName)
        : m_GroupName(groupName)
        , m_FeatureName(featureName)
    {
    }
};

} // namespace Corvane
