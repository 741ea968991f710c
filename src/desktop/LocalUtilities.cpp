#include "core/LinkText.h"
#include "core/LogFile.h"
#include "engine/base/Log.h"
#include "engine/data/Files.h"
#include "engine/data/Format.h"
#include "engine/objects/Scene.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "game/GameSettings.h"
#include "platform/IPlatformUtilities.h"
#include "userdata/CommonData.h"

#include <spawn.h>
#include <sys/wait.h>
#include <thread>

extern char** environ;

namespace Corvane {
namespace {

/// In the player's own program. What is neither a page nor a mail could start anything.
bool OpenOnDesktop(const std::string& link)
{
    if (!link.starts_with("https://") && !link.starts_with("mailto:")) {
        eng::logError("only web pages and mails are opened, not " + link.substr(0, link.find(':')));
        return false;
    }
    // No shell reads the link: it goes to the program as it stands.
    std::string program = "xdg-open", argument = link;
    char* const arguments[] = {program.data(), argument.data(), nullptr};
    pid_t opener = 0;
    if (const int error = posix_spawnp(&opener, program.c_str(), nullptr, nullptr, arguments, environ)) {
        eng::logWarning("the desktop opens no links: " + std::string(std::strerror(error)));
        return false;
    }
    std::thread([opener] { waitpid(opener, nullptr, 0); }).detach(); // else it would stay as a zombie
    return true;
}

std::string Join(const std::vector<std::string>& addresses)
{
    std::string joined;
    for (const std::string& address : addresses)
        joined += (joined.empty() ? "" : ",") + ToLinkText(address);
    return joined;
}

/// A computer: it has pages and mails, but no store of its own and nothing that shares.
class LocalUtilities final : public IPlatformUtilities, public UsesContext {
    std::string GetPlatformName() const override { return "Linux"; }
    std::string GetThisAppIdentifier() const override { return Settings<GameSettings>().m_AndroidAppId; }
    bool OpenLink(const std::string& link) override { return OpenOnDesktop(link); }
    void OpenThisAppStorePage() override
    {
        const std::string& link = Settings<GameSettings>().m_DownloadLink;
        link.empty() ? OpenAppStorePage(GetThisAppIdentifier()) : static_cast<void>(OpenOnDesktop(link));
    }
    void OpenAppStorePage(const std::string& appId) override
    {
        OpenOnDesktop("https://play.google.com/store/apps/details?id=" + ToLinkText(appId));
    }

    void Share(const eng::Callback<>& claimShareReward) override
    {
        const std::string& link = Settings<GameSettings>().m_InviteFriendsLink;
        const std::string text = eng::translate("INVITE_MAIL") + (link.empty() ? "" : "\n\n" + link);
        // Nobody tells whether the player sends it.
        if (OpenOnDesktop("mailto:?subject=Bastionfall&body=" + ToLinkText(text)))
            claimShareReward();
    }
    void ShareMail(const Mail& mail) override
    {
        std::string link = "mailto:" + Join(mail.To) + "?subject=" + ToLinkText(mail.Subject);
        if (!mail.Cc.empty())
            link += "&cc=" + Join(mail.Cc);
        if (!mail.Bcc.empty())
            link += "&bcc=" + Join(mail.Bcc);
        OpenOnDesktop(link + "&body=" + ToLinkText(mail.Body));
    }
    void SendToMail(const std::string& subject, const std::string& content) override
    {
        constexpr size_t MostBytes = 30'000; // a program's argument ends at 128 KB, and each may take three
        const std::string file
            = WriteLogFile("Content_" + eng::Scenes::current().active().name() + "_r1", content);
        const auto& game = UserData<IGameVersion>();
        const eng::Int3 version = game.GetVersion();
        ShareMail({eng::format("{0} Bastionfall {1}.{2}.{3}.{4}", subject, version.x, version.y, version.z,
                       game.GetBuildVersion()),
            eng::dataFiles().path() + "/" + file + "\n\n" + content.substr(0, MostBytes)});
    }

    bool CanAskForReview() const override { return false; }
    void AskForReviewNow() override { eng::logInfo("nobody takes reviews here"); }
};

const RegisterService<LocalUtilities> Registered("PlatformUtilities");

} // namespace
} // namespace Corvane
