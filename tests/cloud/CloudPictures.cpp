#include "Pictures.h"
#include "cloud/CloudServer.h"
#include "cloud/Device.h"
#include "cloud/promotion/CrossPromoSetting.h"
#include "engine/text/Texts.h"
#include "ui/dialogs/DefaultConfirmScreenData.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

enum class Player { OnTheDevice, InTheCloud };

/// What players see of their account, with a cloud or without one.
void Draw(const std::filesystem::path& file, const char* scenery, Player player)
{
    CloudServer server;
    const TemporaryFolder folder;
    if (player == Player::InTheCloud)
        server.Join(folder.Path(), "anna-of-the-wall");
    Device device(folder);
    auto& sceneries = device.Service<ISceneryService>();
    auto& others = const_cast<CrossPromoSetting&>(device.Context().Settings<CrossPromoSetting>()).m_Games;
    for (const char* icon : {"icons/tavern", "icons/arena"}) {
        PromoGameSetup& game = others.emplace_back();
        game.Icon = eng::AssetAddress(icon);
        game.Name = LocalizedTermId("HUB_CASTLE");
        game.Description = LocalizedTermId("EXIT_TEXT");
    }
    DefaultConfirmScreenData question;
    question.Text = eng::translate("DELETE_TEXT");
    const auto id = Named<ScenerySettingId>("Sceneries/" + std::string(scenery));
    device.WaitFor(sceneries.Show(id, {question}).WaitForShow());
    device.Wait(0.5);
    device.TakePicture(file);
}

const pictures::Moments All{{"account", [](const auto& file) { Draw(file, "Account", Player::OnTheDevice); }},
    {"account-cloud", [](const auto& file) { Draw(file, "Account", Player::InTheCloud); }},
    {"account-options", [](const auto& file) { Draw(file, "Options", Player::InTheCloud); }},
    {"account-delete", [](const auto& file) { Draw(file, "DeleteAccount", Player::InTheCloud); }},
    {"account-update", [](const auto& file) { Draw(file, "ForceUpdate", Player::OnTheDevice); }},
    {"account-games", [](const auto& file) { Draw(file, "OtherGames", Player::OnTheDevice); }},
    {"account-offline", [](const auto& file) { Draw(file, "WaitForInternet", Player::OnTheDevice); }}};

} // namespace
} // namespace Corvane
