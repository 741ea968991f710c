#include "Pictures.h"
#include "cloud/CloudServer.h"
#include "cloud/Device.h"
#include "cloud/promotion/CrossPromoSetting.h"
#include "engine/text/Texts.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/IUser.h"

#include <fstream>

namespace Corvane {
namespace {

enum class Player { OnTheDevice, InTheCloud, WithTwoCastles };

/// Leaves a castle of the player on the device, and another one that was played elsewhere.
void PlayTwoCastles(const TemporaryFolder& folder)
{
    const auto play = [&](int stages) {
        Device device(folder);
        device.HasWon(stages);
        device.Service<IUserSave>().SaveNow();
    };
    play(12);
    eng::Json other = eng::Json::parse(eng::Folder(folder.Path()).readText("UserDataV2.json"));
    other["Past"] = "elsewhere 99";
    other["m_Ver"] = 99;
    play(25);
    std::ofstream(folder.Path() + "/UserDataV2-1.json") << other.toText();
}

/// What players see of their account, with a cloud or without one.
void Draw(const std::filesystem::path& file, const char* scenery, Player player)
{
    CloudServer server;
    const TemporaryFolder folder;
    if (player == Player::InTheCloud)
        server.Join(folder.Path(), "anna-of-the-wall");
    if (player == Player::WithTwoCastles)
        PlayTwoCastles(folder);
    Device device(folder);
    if (player == Player::WithTwoCastles) {
        device.ComeTo("Info"); // tells of the other one
        device.Tap("Close");
        device.ComeTo("Hub");
    }
    auto& sceneries = device.Service<ISceneryService>();
    auto& others = const_cast<CrossPromoSetting&>(device.Context().Settings<CrossPromoSetting>()).m_Games;
    for (const char* icon : {"icons/tavern", "icons/arena"}) {
        PromoGameSetup& game = others.emplace_back();
        game.Icon = eng::AssetAddress(icon);
        game.Name = LocalizedTermId("HUB_CASTLE");
        game.Description = LocalizedTermId("EXIT_TEXT");
    }
    DefaultConfirmScreenData question;
    question.Text = eng::translate(scenery == std::string_view("Restart") ? "ACCOUNT_NEWER" : "DELETE_TEXT");
    const auto id = Named<ScenerySettingId>("Sceneries/" + std::string(scenery));
    device.WaitFor(sceneries.Show(id, {question}).WaitForShow());
    device.Wait(0.5);
    device.TakePicture(file);
}

const pictures::Moments All{{"account", [](const auto& file) { Draw(file, "Account", Player::OnTheDevice); }},
    {"account-cloud", [](const auto& file) { Draw(file, "Account", Player::InTheCloud); }},
    {"account-castles", [](const auto& file) { Draw(file, "Account", Player::WithTwoCastles); }},
    {"account-newer", [](const auto& file) { Draw(file, "Restart", Player::InTheCloud); }},
    {"account-options", [](const auto& file) { Draw(file, "Options", Player::InTheCloud); }},
    {"account-delete", [](const auto& file) { Draw(file, "DeleteAccount", Player::InTheCloud); }},
    {"account-update", [](const auto& file) { Draw(file, "ForceUpdate", Player::OnTheDevice); }},
    {"account-games", [](const auto& file) { Draw(file, "OtherGames", Player::OnTheDevice); }},
    {"account-offline", [](const auto& file) { Draw(file, "WaitForInternet", Player::OnTheDevice); }}};

} // namespace
} // namespace Corvane
