#pragma once

#include <filesystem>
#include <initializer_list>

namespace pictures {

/// A picture of the game for people to look at. `./test pictures DIR` calls `draw` with DIR/<name>.png.
struct Picture {
    const char* name;
    void (*draw)(const std::filesystem::path& file);
};

/// Stands in the source that draws them: `const pictures::Register all{{"hub", drawHub}, {"shop",
/// drawShop}};`
struct Register {
    Register(std::initializer_list<Picture> pictures);
};

} // namespace pictures
