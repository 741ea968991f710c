#pragma once

#include <filesystem>
#include <initializer_list>
#include <string>

namespace pictures {

/// A picture for people to look at. `./test pictures DIR` calls `draw` with DIR/<name>.png.
struct Picture {
    const char* name;
    void (*draw)(const std::filesystem::path& file);
};

/// Stands in the source that draws them: `const pictures::Register all{{"icons", drawIcons}};`
struct Register {
    Register(std::initializer_list<Picture> pictures);
};

/// The same for moments of the game. `./test pictures` plays them in each language, in German into
/// DIR/<name>-de.png; `./test` plays them undrawn, to find labels that can't be read.
struct Moments {
    Moments(std::initializer_list<Picture> pictures);
};

/// How the moment is wanted that this process plays.
struct Wish {
    std::string language = "en";
    bool isDrawn = true;
};
const Wish& wish();

/// Something that players couldn't read; the picture counts as failed.
void complain(const std::string& fault);

} // namespace pictures
