#pragma once

#include "settings/SettingsID.h"

#include <algorithm>
#include <functional>
#include <ranges>
#include <span>
#include <vector>

namespace Corvane {

// What this version doesn't know, or what is closed for now, is asleep, not gone. Live settings come and go
// (a device's first start has none), and a castle may spend an evening on a device with an older version. So
// whatever happens by itself (a start, a clock, a door that closes) deletes, locks, cuts and converts nothing
// that a later start would need: it leaves that out where somebody asks. What is over by its own time ends.
// These find what is awake in a module's lists.

/// The records whose settings this version has. `settings` is the record's reference to them.
template <class Records, class Reference> auto Known(Records& records, Reference settings)
{
    return std::views::filter(
        records, [settings](const auto& record) { return std::invoke(settings, record).IsKnown(); });
}

/// The same of references alone.
template <class Id> std::vector<Id> KnownIds(const std::vector<Id>& ids)
{
    std::vector<Id> known;
    std::ranges::copy_if(ids, std::back_inserter(known), &Id::IsKnown);
    return known;
}

/// Of records that are saved by place, those whose places this version has: so many, if need be new ones.
template <class Record> std::span<Record> KnownPlaces(std::vector<Record>& records, size_t count)
{
    if (records.size() < count)
        records.resize(count);
    return std::span(records).first(count);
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
