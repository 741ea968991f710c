#pragma once

#include "engine/objects/Object.h"

namespace Corvane {

/// What has become better falls onto its place and shakes.
void Slam(eng::Object& object);

} // namespace Corvane
