#include "engine/assets/AssetLoader.h"
#include "engine/data/Files.h"
#include "engine/render/Png.h"
#include "engine/render/Texture.h"

namespace eng {

namespace {

/// Icons are written as SVG. The build has drawn them, so that the game needs no library for it.
std::shared_ptr<Sprite> readIcon(AssetFile& file)
{
    const std::string name = file.address() + ".png";
    Picture picture = readPng(Folder(HOUSE_BUILD_FOLDER).readBytes(name), name);
    auto sprite = std::make_shared<Sprite>();
    sprite->size = picture.size;
    sprite->texture
        = std::make_shared<Texture>(picture.size, Texture::Format::Colours, std::move(picture.pixels));
    return sprite;
}

const AssetLoader<Sprite> Loader({{"icons/", ".svg"}}, readIcon);

} // namespace

} // namespace eng
