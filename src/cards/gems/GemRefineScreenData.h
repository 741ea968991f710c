#pragma once

#include "core/Locatable.h"

#include <memory>

namespace Corvane {

/// The gem to refine, and afterwards the one that it has become.
struct GemRefineScreenData final : Locatable, std::enable_shared_from_this<GemRefineScreenData> {
    int GemUid = -1;
};

} // namespace Corvane
