#pragma once

#include "engine/data/Files.h"
#include "engine/text/Font.h"

/// The fonts of data/fonts, loaded once for all tests.
inline std::shared_ptr<eng::Font> otherFont()
{
    static const auto font
        = std::make_shared<eng::Font>(eng::Folder("data").readBytes("fonts/DejaVuSans-Bold.ttf"));
    return font;
}
inline std::shared_ptr<eng::Font> textFont()
{
    static const auto font
        = std::make_shared<eng::Font>(eng::Folder("data").readBytes("fonts/Lato-Black.ttf"), otherFont());
    return font;
}
inline std::shared_ptr<eng::Font> titleFont()
{
    static const auto font = std::make_shared<eng::Font>(
        eng::Folder("data").readBytes("fonts/LeagueSpartan-Black.otf"), textFont());
    return font;
}
