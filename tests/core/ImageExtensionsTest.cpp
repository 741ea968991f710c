/*
 * Checks that an image ends up with the sprite asked for last, whatever else was loading, and
 * keeps its sprite when a load fails.
 */
#include "core/ui/ImageExtensions.h"

#include "TestGame.h"
#include "engine/ui/Canvas.h"

namespace Corvane {
namespace {

TEST(LoadSprite, ShowsTheOneThatWasAskedForLast)
{
    TestGame game;
    auto& image = eng::createElement("Icon", eng::create("Canvas").add<eng::Canvas>().object())
                      .object()
                      .add<eng::Image>();
    const auto load = [&](const char* address) { return LoadSprite(&image, eng::AssetAddress(address)); };
    // Both are begun before either is awaited, so they compete for the same image.
    const eng::Task<> first = load("icons/coin"), second = load("icons/gems");
    EXPECT_NE(image.sprite().get(), nullptr) << "until then it is clear, not a white rectangle";
    game.Run(first);
    game.Run(second);
    // Holding a share keeps this sprite alive, so no later one can have its address and pass for
    // it.
    const std::shared_ptr<eng::Sprite> gems = image.sprite().share();
    EXPECT_GT(gems->size.x, 1);

    game.Run(load("icons/coin"));
    EXPECT_NE(image.sprite().share(), gems);
    game.Run(load("icons/gems"));
    game.Run(load("icons/no such icon"));
    EXPECT_EQ(image.sprite()->size, gems->size) << "a failed load leaves the old one";
}

} // namespace
} // namespace Corvane
