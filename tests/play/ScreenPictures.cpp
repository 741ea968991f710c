/*
 * Takes pictures of single screens for the table at the end, which maps each picture's name to the
 * function that draws it. Each function starts a player of its own, brings up one screen, waits
 * briefly and writes the picture to the path it is given.
 */
#include "Pictures.h"
#include "designer/GameData.h"
#include "device/IPerformanceService.h"
#include "play/Player.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// The game itself, at one of its sceneries.
template <const char* Scenery> void Draw(const std::filesystem::path& file)
{
    Player player;
    const auto id = Named<ScenerySettingId>("Sceneries/" + std::string(Scenery));
    const LocalizedTermId said("EXIT_TEXT");
    DefaultConfirmScreenData question;
    question.Text = said.GetTranslation();
    // Each scenery gets the info data and the question alike, so one function serves dialogs that
    // need a text and screens that need none.
    player.WaitFor(
        player.Service<ISceneryService>().Show(id, {InfoScreenData(said), question}).WaitForShow());
    player.Wait(0.5);
    player.TakePicture(file);
}

/// As weak devices show the hub.
void DrawWeak(const std::filesystem::path& file)
{
    Player player;
    player.ComeTo("Hub");
    player.Service<IPerformanceService>().ChooseDetails(PerformanceDetails::Low);
    player.Wait(0.5);
    player.TakePicture(file);
}

// The names are arrays because a string literal can't be a template argument, while an array with
// static storage can.
constexpr char Hub[] = "Hub", Options[] = "Options", ExitApp[] = "ExitApp", Info[] = "Info",
               Confirm[] = "Confirm", PrivacyPolicy[] = "PrivacyPolicy", Character[] = "Character",
               Energy[] = "Energy", Cards[] = "UpgradeCards", Castle[] = "Castle",
               CastleSkins[] = "CastleSkins", Wall[] = "Wall", WallSkins[] = "WallSkins";

const pictures::Moments All{{"screen-hub", Draw<Hub>}, {"screen-hub-weak", DrawWeak},
    {"screen-options", Draw<Options>}, {"screen-exit", Draw<ExitApp>}, {"screen-info", Draw<Info>},
    {"screen-confirm", Draw<Confirm>}, {"screen-privacy", Draw<PrivacyPolicy>},
    {"screen-character", Draw<Character>}, {"screen-energy", Draw<Energy>}, {"screen-castle", Draw<Castle>},
    {"screen-castles", Draw<CastleSkins>}, {"screen-wall", Draw<Wall>}, {"screen-walls", Draw<WallSkins>},
    {"screen-cards", Draw<Cards>}};

} // namespace
} // namespace Corvane
