#include "Pictures.h"
#include "engine/text/Texts.h"
#include "inbox/messages/MessageCenterService.h"
#include "inventory/RewardInfo.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

struct Look {
    const char* Letter = nullptr; // none: the list
    const char* Language = "en";
    eng::Int2 Size{1080, 1920};
};

/// A player who has reached the woods, and has read one letter.
void Draw(const std::filesystem::path& file, const Look& look)
{
    Player player(Player::Phone{.Size = look.Size});
    auto& sceneries = player.Service<ISceneryService>();
    player.WaitUntil([&] { return sceneries.IsTopSceneryReady(); }, "the first scenery");
    eng::Texts::current().setLanguage(look.Language);
    auto& messages = player.Service<MessageCenterService>();
    for (const char* letter : {"Welcome", "Events", "Tavern", "Arena", "Woods"})
        messages.Activate(Named<MessageSettingId>("MessageCenter/Letters/" + std::string(letter)));
    messages.MarkAsSeen(Named<MessageSettingId>("MessageCenter/Letters/Tavern"));
    sceneries.Show(Named<ScenerySettingId>("Sceneries/Messages"));
    player.ComeTo("Messages");
    player.Wait(0.5);
    if (look.Letter) {
        const MessageSettingId letter
            = Named<MessageSettingId>("MessageCenter/Letters/" + std::string(look.Letter));
        player.Tap(letter->m_Title.GetTranslation());
        player.ComeTo("Letter");
        player.Wait(1);
    }
    player.TakePicture(file);
}

/// A gift from the makers, over the hub.
void DrawGift(const std::filesystem::path& file)
{
    Player player;
    RewardInfo gift;
    gift.Message = "The storm has cost you an evening. We are sorry, and so is the storm.";
    gift.Rewards = {{Named<ItemSettingsID>("Items/Currencies/Gems"), 80},
        {Named<ItemSettingsID>("Items/Currencies/Coins"), 500}};
    player.Wait(0.5);
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Letter"), {gift});
    player.ComeTo("Letter");
    player.Wait(1);
    player.TakePicture(file);
}

const pictures::Register All{
    {"news", [](const auto& file) { Draw(file, {}); }},
    {"news-slim", [](const auto& file) { Draw(file, {nullptr, "de", {400, 900}}); }},
    {"news-wide", [](const auto& file) { Draw(file, {nullptr, "en", {1280, 720}}); }},
    {"news-letter", [](const auto& file) { Draw(file, {"Arena"}); }},
    {"news-letter-slim", [](const auto& file) { Draw(file, {"Events", "de", {400, 900}}); }},
    {"news-letter-wide", [](const auto& file) { Draw(file, {"Woods", "en", {1280, 720}}); }},
    {"news-letter-plain", [](const auto& file) { Draw(file, {"Tavern", "de"}); }},
    {"news-gift", DrawGift},
};

} // namespace
} // namespace Corvane
