#include "engine/render/Palette.h"

#include "engine/base/Error.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/render/PaletteReload.h"
#include "engine/tasks/PerEngine.h"

#include <mutex>

namespace eng {

namespace {

const bool IsKnown = (Colour::setPalette(&paletteColour), true); // data may name its colours

struct Palette {
    std::mutex mutex;
    PerEngine<Colours> colours; // none: not read yet. Each engine has its own files
};
Palette& palette()
{
    static Palette palette;
    return palette;
}

} // namespace

Colours readPalette(std::string_view json)
{
    Colours colours;
    const Json file = Json::parseAuthored(json, "palette.json");
    for (const Json::Member& member : file.members()) {
        const std::optional<Colour> colour = Colour::parse(member.value.asText()); // names mean this file
        if (!colour)
            throw Error(ErrorKind::InvalidData,
                "palette.json: " + member.name + " is \"" + member.value.asText()
                    + "\", no colour like #FFC53A");
        colours[member.name] = *colour;
    }
    return colours;
}

void Hue::setText(std::string_view text)
{
    m_name = text;
    for (const char* tone : {"", "-light", "-dark"})
        if (!text.empty())
            static_cast<void>(paletteColour(m_name + tone));
}

Colour paletteColour(std::string_view name)
{
    const std::scoped_lock lock(palette().mutex);
    Colours& colours = *palette().colours;
    if (colours.empty())
        colours = readPalette(assetFiles().readText("palette.json"));
    const auto found = colours.find(name);
    if (found == colours.end())
        throw Error(ErrorKind::InvalidData, "no colour \"" + std::string(name) + "\" in palette.json");
    return found->second;
}

void forgetPalette()
{
    const std::scoped_lock lock(palette().mutex);
    (*palette().colours).clear();
}

} // namespace eng
