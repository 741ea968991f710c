#pragma once

#include "engine/data/Json.h"

#include <optional>
#include <set>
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
    const eng::Json* Find(std::string_view id) const; // the item of that object
    /// What it sets: "id/Damage/Low".
    std::vector<std::string> GetTouchedPaths() const;
};

struct UnsharedItems {
    SettingsPayload Left, Right;
    int SharedCount = 0;
};
/// Leaves out the objects of which both say the same.
UnsharedItems WithoutSharedItems(SettingsPayload left, SettingsPayload right);

/// All that a payload may say of an object, with its "ID".
eng::Json DescribeSetting(const SettingObject& setting);
/// What that becomes with the item of a payload, or with none.
eng::Json WithItem(eng::Json setting, const eng::Json* item);

/// Values that a payload names though they are as before, as `GetTouchedPaths` writes them.
using KeptPaths = std::set<std::string>;
/// The members of `now` that differ; none when all are equal. All as `DescribeSetting` writes them. What
/// `everybody` has already is left out, too.
std::optional<eng::Json> DiffSetting(
    const eng::Json& before, const eng::Json& now, const eng::Json& everybody, const KeptPaths& kept);
inline std::optional<eng::Json> DiffSetting(const eng::Json& before, const eng::Json& now)
{
    return DiffSetting(before, now, before, {});
}
/// Sets what the item names. Members that don't fit keep their values, and are answered.
std::vector<std::string> ApplyItem(const eng::Json& item, SettingObject& setting);

} // namespace Corvane
