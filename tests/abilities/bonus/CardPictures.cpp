#include "Pictures.h"
#include "abilities/bonus/BonusAbilityRollData.h"
#include "engine/app/Window.h"
#include "engine/text/Texts.h"
#include "inventory/IInventoryController.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

BonusAbilitySettingId Card(const std::string& name)
{
    BonusAbilitySettingId card;
    card.setText("Items/BonusAbilityCollection/" + name);
    return card;
}

/// A choice as a run shows it, over the hub.
void Draw(const std::filesystem::path& file, const char* scenery, const std::vector<const char*>& cards,
    const std::vector<const char*>& taps, eng::Int2 size = {1080, 1920}, const char* language = "en")
{
    Player player(Player::Phone{.Size = size});
    eng::Window window(*player.Engine, {"", size});
    auto& sceneries = player.Service<ISceneryService>();
    player.WaitUntil([&] { return sceneries.IsTopSceneryReady(); }, "the first scenery");
    eng::Texts::current().setLanguage(language);
    ScenerySettingId id;
    id.setText(std::string("Sceneries/") + scenery);

    ItemSettingsID gems;
    gems.setText("Items/Currencies/Gems");
    const auto roll = std::make_shared<BonusAbilityRollData>();
    for (const char* card : cards)
        roll->RolledItems.push_back(Card(card));
    roll->Number = 2;
    roll->Count = 5;
    roll->ReRollPrice = {gems, 10};
    roll->TakeAllPrice = {gems, 60};
    roll->SecondCardPrice = {gems, 20};
    SceneryData data;
    data.Add(roll);
    player.WaitFor(sceneries.Show(id, data).WaitForShow());
    player.Wait(1);
    for (const char* tap : taps) {
        player.Tap(tap);
        player.Wait(0.5);
    }
    eng::Device::current().savePicture(file);
}

void DrawChoice(const std::filesystem::path& file)
{
    Draw(file, "CardChoice", {"Archer", "Split Bolt", "Wide Blaze"}, {"Split Bolt"});
}
void DrawOtherChoice(const std::filesystem::path& file)
{
    Draw(file, "CardChoice", {"Heavy Bolts", "Masons", "Second Crank"}, {}, {1080, 2520}, "de");
}
void DrawTabletChoice(const std::filesystem::path& file)
{
    Draw(file, "CardChoice", {"Bad Omens", "War Song", "Sunrise"}, {}, {1536, 1920});
}
void DrawBossChoice(const std::filesystem::path& file)
{
    Draw(file, "BossCardChoice", {"Mage", "Twin Bolt", "Last Stand", "Eagle Eye", "New Stones"}, {});
}

const pictures::Register All{{"cards", DrawChoice}, {"cards-slim", DrawOtherChoice},
    {"cards-tablet", DrawTabletChoice}, {"cards-boss", DrawBossChoice}};

} // namespace
} // namespace Corvane
