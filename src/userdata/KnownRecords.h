#pragma once

#include "settings/SettingsID.h"

#include <functional>
#include <ranges>

namespace Corvane {

/// Saved games carry records along whose settings only another version of the game has: there they still are
/// the player's. This looks at the others. `settings` is the record's reference to them.
template <class Records, class Reference> auto Known(Records& records, Reference settings)
{
    return std::views::filter(
        records, [settings](const auto& record) { return std::invoke(settings, record).IsKnown(); });
}

} // namespace Corvane
