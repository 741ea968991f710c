#include "Pictures.h"
#include "inbox/messages/MessageCenterService.h"
#include "inventory/RewardInfo.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"
#include "userdata/time/ITimeService.h"

namespace Corvane {
namespace {

/// A player who has reached the woods, and has read one letter. Without an open one: the list.
void Draw(const std::filesystem::path& file, const char* open = nullptr)
{
    Player player;
    auto& messages = player.Service<MessageCenterService>();
    for (const char* letter : {"Welcome", "Events", "Tavern", "Arena", "Woods"})
        messages.Activate(Named<MessageSettingId>("MessageCenter/Letters/" + std::string(letter)));
    messages.MarkAsSeen(Named<MessageSettingId>("MessageCenter/Letters/Tavern"));
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Messages"));
    player.ComeTo("Messages");
    player.Wait(0.5);
    if (open) {
        const auto letter = Named<MessageSettingId>("MessageCenter/Letters/" + std::string(open));
        player.Tap(letter->m_Title.GetTranslation());
        player.ComeTo("Letter");
        player.Wait(1);
    }
    player.TakePicture(file);
}

/// Letters of a festival have a row and a page of their own.
void DrawFestival(const std::filesystem::path& file, const char* open = nullptr)
{
    Player player;
    player.Service<ITimeService>().SetServerTimeUtc({2026, 12, 26, 15});
    player.HasWon(14);
    player.Wait(4);
    auto& messages = player.Service<MessageCenterService>();
    const auto welcome = Named<MessageSettingId>("MessageCenter/Letters/Welcome");
    messages.Activate(welcome);
    messages.ClaimReward(welcome);
    messages.Activate(Named<MessageSettingId>("MessageCenter/Festivals/Midwinter"));
    if (open) {
        eng::detach(messages.ShowMessage(Named<MessageSettingId>(open)));
        player.ComeTo("Letter");
    } else {
        player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Messages"));
        player.ComeTo("Messages");
    }
    player.Wait(1);
    player.TakePicture(file);
}

/// A gift from the makers, over the hub.
void DrawGift(const std::filesystem::path& file)
{
    Player player;
    RewardInfo gift;
    gift.Message = pictures::wish().language == "de"
        ? "Der Sturm hat dich einen Abend gekostet. Es tut uns leid, und dem Sturm auch."
        : "The storm has cost you an evening. We are sorry, and so is the storm.";
    gift.Rewards = {{Named<ItemSettingsID>("Items/Currencies/Gems"), 80},
        {Named<ItemSettingsID>("Items/Currencies/Coins"), 500}};
    player.Wait(0.5);
    player.Service<ISceneryService>().Show(Named<ScenerySettingId>("Sceneries/Letter"), {gift});
    player.ComeTo("Letter");
    player.Wait(1);
    player.TakePicture(file);
}

const pictures::Moments All{
    {"news", [](const auto& file) { Draw(file); }},
    {"news-letter", [](const auto& file) { Draw(file, "Arena"); }},
    {"news-letter-woods", [](const auto& file) { Draw(file, "Woods"); }},
    {"news-letter-events", [](const auto& file) { Draw(file, "Events"); }},
    {"news-letter-plain", [](const auto& file) { Draw(file, "Tavern"); }},
    {"news-letter-taken", [](const auto& file) { DrawFestival(file, "MessageCenter/Letters/Welcome"); }},
    {"news-festival", [](const auto& file) { DrawFestival(file); }},
    {"news-letter-festival",
        [](const auto& file) { DrawFestival(file, "MessageCenter/Festivals/Midwinter"); }},
    {"news-gift", DrawGift},
};

} // namespace
} // namespace Corvane
