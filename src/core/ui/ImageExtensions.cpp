#include "core/ui/ImageExtensions.h"

#include "engine/assets/Asset.h"

namespace Corvane {

namespace {

/// A picture of nothing: an image without any sprite would be a plain rectangle.
std::shared_ptr<eng::Sprite> Clear()
{
    eng::Sprite clear;
    clear.texture = std::make_shared<eng::Texture>(
        eng::Int2(1), eng::Texture::Format::Colours, std::vector<uint8_t>(4, 0));
    clear.size = eng::Vec2(1);
    return std::make_shared<eng::Sprite>(std::move(clear));
}

} // namespace

eng::Task<> LoadSprite(eng::Handle<eng::Image> image, eng::AssetAddress sprite)
{
    if (!image)
        co_return;
    if (sprite.isEmpty()) {
        image->setSprite(eng::AssetRef<eng::Sprite>("", Clear()));
        co_return;
    }
    const eng::Asset<eng::Sprite> loading = eng::load<eng::Sprite>(sprite);
    if (loading.state() == eng::AssetState::Running) {
        const std::shared_ptr<eng::Sprite> shown = image->sprite().share();
        image->setSprite(eng::AssetRef<eng::Sprite>(sprite.text(), shown ? shown : Clear()));
        try {
            co_await loading;
        } catch (const eng::Error&) {
            co_return;
        }
        if (!image || image->sprite().text() != sprite.text())
            co_return; // another one is wanted by now
    }
    if (loading)
        image->setSprite(loading.reference());
}

} // namespace Corvane
