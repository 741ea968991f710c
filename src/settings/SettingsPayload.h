#pragma once

#include "engine/data/Json.h"

#include <optional>
#include <string>
#include <vector>

namespace Corvane {

class SettingObject;

/// Changes of settings that travel: one payload for each collection, with the collection's own fields and
/// those of its children that differ.
///
///     { "collection": { "ID": "...", "Speed": 2 }, "settings": [ { "ID": "...", "Damage": { "Low": 5 } } ] }
///
/// Objects may be partial, elements of lists are found again by their ids or places, maps come whole. Which
/// children a collection has never changes this way.
struct SettingsPayload {
    std::optional<eng::Json> Collection;
    std::vector<eng::Json> Settings;

    /// Throws for anything but a payload.
    static SettingsPayload Parse(std::string_view text);
    bool IsEmpty() const { return !Collection && Settings.empty(); }
    std::string ToText() const;
    /// What it sets: "id/Damage/Low".
    std::vector<std::string> GetTouchedPaths() const;
};

/// All that a payload may say of an object, with its "ID".
eng::Json DescribeSetting(const SettingObject& setting);
/// The members of `now` that differ; none when all are equal. Both as `DescribeSetting` writes them.
std::optional<eng::Json> DiffSetting(const eng::Json& before, const eng::Json& now);
/// Sets what the item names. Members that don't fit keep their values, and are answered.
std::vector<std::string> ApplyItem(const eng::Json& item, SettingObject& setting);

} // namespace Corvane
