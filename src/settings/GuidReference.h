#pragma once

#include "settings/ShortId.h"

#include "engine/types/Described.h"

namespace Corvane {

/// One named entry in a list that some settings object holds: a command event, an attribute group, a sound.
struct GuidRefRecord {
    DESCRIBED(GuidRefRecord)
    FIELD(ShortId, I);
    FIELD(std::string, Name);

    const eng::Guid& GetGuid() const { return I.Value; }
};

/// The id of such an entry, from what data writes: its 22 characters, or the settings file that lists it with
/// its name ("AttributeSystem/Common#Health").
eng::Guid ReadRecordId(std::string_view text);

/// A reference to such an entry. `Kind` only keeps references to different lists apart.
template <class Kind> struct GuidReference {
    eng::Guid Id;

    bool IsValid() const { return !Id.isEmpty(); }
    std::string toText() const { return ShortId{Id}.toText(); }
    void setText(std::string_view text) { Id = ReadRecordId(text); }
    bool operator==(const GuidReference&) const = default;
};

using CommandEventId = GuidReference<struct CommandEvents>;
using AttributeGroupId = GuidReference<struct AttributeGroups>;
using ResourceGroupId = GuidReference<struct AgentResources>;
using AudioActionSettingsId = GuidReference<struct AudioActions>;

} // namespace Corvane

template <class Kind> struct std::hash<Corvane::GuidReference<Kind>> {
    size_t operator()(const Corvane::GuidReference<Kind>& reference) const { return reference.Id.hash(); }
};
