#pragma once

#include "engine/data/DateTime.h"
#include "engine/data/Json.h"

namespace Corvane {

enum class InboxRetention {
    Active,
    Expired,
    Unknown, // conditions of a kind that this version can't judge
};

/// Whether a message still counts: `policy` is its member "retention", a list of conditions that end it.
InboxRetention Evaluate(const eng::Json& policy, eng::DateTime nowUtc, std::string_view gameVersion);

} // namespace Corvane
