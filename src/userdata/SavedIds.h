#pragma once

namespace eng {
class JsonConverter;
}

namespace Corvane {

/// Saved modules write references as {"I": 22 characters}, where settings files write bare text. Both are
/// read.
const eng::JsonConverter& SavedIds();

} // namespace Corvane
