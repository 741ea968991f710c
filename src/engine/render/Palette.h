#pragma once

#include "engine/base/Values.h"

#include <map>
#include <string>
#include <string_view>

namespace eng {

/// A colour of data/palette.json: "gold", "gold-light", "gold-dark", "ink". Throws for an unknown name. Any
/// thread.
Colour paletteColour(std::string_view name);

/// Names three tones of the palette in settings: "gold" for gold, gold-light and gold-dark. Empty: none.
class Hue {
public:
    Hue(const char* name = "")
        : m_name(name)
    {
    }
    const std::string& toText() const { return m_name; }
    void setText(std::string_view text); // throws unless the palette has all three
    operator const std::string&() const { return m_name; }
    operator std::string_view() const { return m_name; }

private:
    std::string m_name;
};

using Colours = std::map<std::string, Colour, std::less<>>; // by their names
/// The text of that file. Throws for what is no colour, and names it.
Colours readPalette(std::string_view json);

} // namespace eng
