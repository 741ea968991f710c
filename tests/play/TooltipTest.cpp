#include "Pictures.h"
#include "core/ui/KeywordLinkHandler.h"
#include "engine/ui/Label.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"
#include "ui/screens/ScreenView.h"

namespace Corvane {
namespace {

/// Touches the first chest on the quests' bar.
void AskAboutAChest(Player& player)
{
    player.ComeTo("Hub");
    player.HasWon(4);
    player.Tap("Quests");
    player.ComeTo("Quests");
    player.Tap("Today");
    player.Wait(0.5);
    player.Tap("reward2");
    player.ComeTo("Tooltip");
    player.Wait(0.3);
}

TEST(PlayTooltips, TellWhatWasTouchedAndCloseWithAnyTap)
{
    Player player;
    AskAboutAChest(player);
    EXPECT_TRUE(player.Sees("Wooden chest"));
    player.Tap({30, 30});
    player.ComeTo("Quests");
    EXPECT_FALSE(player.Sees("Wooden chest"));
    EXPECT_EQ(player.Errors, "");
}

/// Touches the first word that the screen links to.
void AskAboutAWord(Player& player)
{
    player.ComeTo("Hub");
    player.Tap("Cards");
    player.ComeTo("Cards");
    player.Tap("Weapons");
    player.Wait(0.5);
    player.Tap("Ballista");
    player.ComeTo("UnitCard");
    player.Wait(0.5);
    const auto* links
        = player.Service<ISceneryService>().GetTopScreen()->object().below<KeywordLinkHandler>();
    const auto& text = *links->get<eng::Label>();
    const eng::LabelCharacter letter = text.characters().at(text.layout().links().front().firstCharacter + 1);
    const eng::Rect area = text.rectangle().area();
    const eng::Vec2 place = eng::Vec2(area.x, area.y) + (letter.low + letter.high) / 2.f;
    player.Tap(eng::Vec2(text.object().toWorld(eng::Vec3(place, 0))));
    player.ComeTo("Tooltip");
    player.Wait(0.3);
}

TEST(PlayTooltips, ExplainAWordWithinAText)
{
    Player player;
    AskAboutAWord(player);
    EXPECT_TRUE(player.Sees("Pierce"));
    player.Tap({540, 1800});
    player.ComeTo("UnitCard");
    EXPECT_EQ(player.Errors, "");
}

void DrawWord(const std::filesystem::path& file)
{
    Player player;
    AskAboutAWord(player);
    player.TakePicture(file);
}
void DrawChest(const std::filesystem::path& file)
{
    Player player;
    AskAboutAChest(player);
    player.TakePicture(file);
}
const pictures::Register All{{"tooltip-chest", DrawChest}, {"tooltip-word", DrawWord}};

} // namespace
} // namespace Corvane
