#pragma once

#include "engine/assets/AssetRef.h"
#include "engine/tasks/Task.h"
#include "engine/ui/Image.h"

namespace Corvane {

/// Shows the sprite at that address as soon as it is loaded; until then the image keeps its old one, or stays
/// clear without any. Of two loads into one image the later call wins. A failed load is only logged. Without
/// an address the image shows nothing.
eng::Task<> LoadSprite(eng::Handle<eng::Image> image, eng::AssetAddress sprite);

} // namespace Corvane
