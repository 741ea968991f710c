#pragma once

#include "engine/data/Guid.h"

namespace Corvane {

/// A GUID that data writes as 22 characters.
struct ShortId {
    eng::Guid Value;

    std::string toText() const { return Value.isEmpty() ? std::string() : Value.toShortText(); }
    void setText(std::string_view text) { Value.setText(text); }
    bool operator==(const ShortId&) const = default;
};

} // namespace Corvane
