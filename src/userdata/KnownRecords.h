#pragma once

#include "settings/SettingsID.h"

#include <algorithm>
#include <functional>
#include <ranges>
#include <vector>

namespace Corvane {

/// Saved games carry records along whose settings only another version of the game has: there they still are
/// the player's. This looks at the others. `settings` is the record's reference to them.
template <class Records, class Reference> auto Known(Records& records, Reference settings)
{
    return std::views::filter(
        records, [settings](const auto& record) { return std::invoke(settings, record).IsKnown(); });
}

/// What is saved of one thing: an empty record as long as there is nothing.
template <class Record, class Id>
const Record& RecordOf(const std::vector<Record>& records, Id Record::* settings, const Id& id)
{
    static const Record nothing;
    const auto found = std::ranges::find(records, id, settings);
    return found == records.end() ? nothing : *found;
}

/// The same to change it: an empty one is added first.
template <class Record, class Id>
Record& ChangeRecordOf(std::vector<Record>& records, Id Record::* settings, const Id& id)
{
    const auto found = std::ranges::find(records, id, settings);
    if (found != records.end())
        return *found;
    Record& added = records.emplace_back();
    added.*settings = id;
    return added;
}

} // namespace Corvane
