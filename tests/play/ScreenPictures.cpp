#include "Pictures.h"
#include "engine/text/Texts.h"
#include "play/GameData.h"
#include "play/Player.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/dialogs/InfoScreenData.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// The game itself, at one of its sceneries.
void Draw(const std::filesystem::path& file, eng::Int2 size, const char* language, const char* scenery)
{
    Player player(Player::Phone{.Size = size});
    auto& sceneries = player.Service<ISceneryService>();
    player.WaitUntil([&] { return sceneries.IsTopSceneryReady(); }, "the first scenery");
    eng::Texts::current().setLanguage(language);
    const auto id = Named<ScenerySettingId>("Sceneries/" + std::string(scenery));
    const LocalizedTermId said("EXIT_TEXT");
    DefaultConfirmScreenData question;
    question.Text = said.GetTranslation();
    player.WaitFor(sceneries.Show(id, {InfoScreenData(said), question}).WaitForShow());
    player.Wait(0.5);
    player.TakePicture(file);
}

template <int Width, int Height> struct In {
    template <const char* Language, const char* Scenery> static void Draw(const std::filesystem::path& file)
    {
        Corvane::Draw(file, {Width, Height}, Language, Scenery);
    }
};
constexpr char English[] = "en", German[] = "de";
constexpr char Hub[] = "Hub", Options[] = "Options", ExitApp[] = "ExitApp", Info[] = "Info",
               Confirm[] = "Confirm", PrivacyPolicy[] = "PrivacyPolicy", Character[] = "Character",
               Energy[] = "Energy", Cards[] = "UpgradeCards", Castle[] = "Castle",
               CastleSkins[] = "CastleSkins", Wall[] = "Wall", WallSkins[] = "WallSkins";
using Phone = In<1080, 1920>;
using SlimPhone = In<1080, 2520>;
using Tablet = In<1536, 1920>;

const pictures::Register All{{"screen-hub", Phone::Draw<English, Hub>},
    {"screen-hub-slim", SlimPhone::Draw<German, Hub>}, {"screen-hub-tablet", Tablet::Draw<German, Hub>},
    {"screen-options", Phone::Draw<English, Options>},
    {"screen-options-slim", SlimPhone::Draw<German, Options>},
    {"screen-options-tablet", Tablet::Draw<German, Options>}, {"screen-exit", Phone::Draw<English, ExitApp>},
    {"screen-exit-tablet", Tablet::Draw<German, ExitApp>}, {"screen-info", Phone::Draw<German, Info>},
    {"screen-confirm-slim", SlimPhone::Draw<German, Confirm>},
    {"screen-privacy", Phone::Draw<English, PrivacyPolicy>},
    {"screen-privacy-slim", SlimPhone::Draw<German, PrivacyPolicy>},
    {"screen-privacy-tablet", Tablet::Draw<German, PrivacyPolicy>},
    {"screen-character", Phone::Draw<English, Character>}, {"screen-energy", Phone::Draw<English, Energy>},
    {"screen-castle", Phone::Draw<English, Castle>}, {"screen-castle-slim", SlimPhone::Draw<German, Castle>},
    {"screen-castle-tablet", Tablet::Draw<German, Castle>},
    {"screen-castles", Phone::Draw<English, CastleSkins>},
    {"screen-castles-slim", SlimPhone::Draw<German, CastleSkins>},
    {"screen-castles-tablet", Tablet::Draw<German, CastleSkins>}, {"screen-wall", Phone::Draw<English, Wall>},
    {"screen-wall-slim", SlimPhone::Draw<German, Wall>}, {"screen-wall-tablet", Tablet::Draw<German, Wall>},
    {"screen-walls", Phone::Draw<English, WallSkins>},
    {"screen-walls-slim", SlimPhone::Draw<German, WallSkins>},
    {"screen-walls-tablet", Tablet::Draw<German, WallSkins>},
    {"screen-character-slim", SlimPhone::Draw<German, Character>},
    {"screen-character-tablet", Tablet::Draw<German, Character>},
    {"screen-cards", Phone::Draw<English, Cards>}, {"screen-cards-slim", SlimPhone::Draw<German, Cards>},
    {"screen-cards-tablet", Tablet::Draw<German, Cards>}};

} // namespace
} // namespace Corvane
