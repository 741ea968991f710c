#pragma once

#include "engine/data/DescribedJson.h"

namespace Corvane {

/// How saved modules, and what is packed within them, are written and read. They write references as
/// {"I": 22 characters}, where settings files write bare text; both are read. `source` names them in errors,
/// and must outlive the options.
eng::JsonOptions SavedForm(std::string_view source = {});

} // namespace Corvane
