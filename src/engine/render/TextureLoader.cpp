/*
 * Registers a loader that decodes PNG files under textures/ into colour textures; the pixels are
 * moved, not copied.
 */
#include "engine/assets/AssetLoader.h"
#include "engine/render/Png.h"
#include "engine/render/Texture.h"

namespace eng {

namespace {

const AssetLoader<Texture> Loader({{"textures/", ".png"}}, [](AssetFile& file) {
    Picture picture = readPng(file.bytes(), file.path());
    return std::make_shared<Texture>(picture.size, Texture::Format::Colours, std::move(picture.pixels));
});

} // namespace

} // namespace eng
