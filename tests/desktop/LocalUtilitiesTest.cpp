/*
 * Checks which links the game hands to the desktop, and how it writes them. A small script named
 * xdg-open stands first in the PATH and writes its argument to a file, which Opened waits for,
 * reads and removes. So the tests see the link just as another program receives it, after all
 * encoding and without a browser or a mail program.
 */
#include "platform/IPlatformUtilities.h"

#include "TestGame.h"
#include "game/GameSettings.h"
#include "play/Player.h"

#include <fstream>
#include <unistd.h>

namespace Corvane {
namespace {

/// In place of the desktop's own program: it only writes down what it is given.
struct Desktop {
    Desktop()
    {
        const std::string program = Folder.Path() + "/xdg-open";
        // The script writes under another name and then renames the file, so a link file that
        // exists is also complete. The stream is a temporary and closes at the end of this
        // statement, because a program that is still open for writing can't be started.
        std::ofstream(program)
            << "#!/bin/sh\nprintf '%s' \"$1\" > \"$0.part\" && mv \"$0.part\" \"$0.link\"\n";
        std::filesystem::permissions(program, std::filesystem::perms::owner_all);
        // The folder goes in front of the old PATH, so this script is found before a real
        // xdg-open. A later Desktop puts its own folder before this one.
        setenv("PATH", (Folder.Path() + ":" + std::getenv("PATH")).c_str(), 1);
    }
    // Waits at most 500 times 10 milliseconds, about five seconds, and gives an empty text if
    // nothing was opened. The file is removed so that the next call waits for the next link.
    std::string Opened() const
    {
        const std::string file = Folder.Path() + "/xdg-open.link";
        for (int i = 0; i < 500 && !std::filesystem::exists(file); ++i)
            usleep(10'000); // another program's real time
        std::string link;
        std::getline(std::ifstream(file), link);
        std::filesystem::remove(file);
        return link;
    }
    const TemporaryFolder Folder;
};

TEST(LocalUtilities, OpenPagesAndMailsAndNothingElse)
{
    const Desktop desktop;
    TestGame game;
    game.Settings<GameSettings>().m_AndroidAppId = "a&b";
    auto& device = game.Service<IPlatformUtilities>();

    device.OpenThisAppStorePage();
    // An "&" left as it is would end the id and begin another parameter.
    EXPECT_EQ(desktop.Opened(), "https://play.google.com/store/apps/details?id=a%26b");
    game.Settings<GameSettings>().m_DownloadLink = "https://a.b/linux";
    // Once a download link is set, it takes the place of the store page.
    device.OpenThisAppStorePage();
    EXPECT_EQ(desktop.Opened(), "https://a.b/linux");
    device.ShareMail({"It's $(here)", "100 %", {"a@b.c", "d@e.f"}});
    // The comma between the addresses stays as it is, while the signs within them are encoded. The
    // shell's own signs in the subject arrive as plain text.
    EXPECT_EQ(desktop.Opened(), "mailto:a%40b.c,d%40e.f?subject=It%27s%20%24%28here%29&body=100%20%25");

    game.Settings<GameSettings>().m_InviteFriendsLink = "https://a.b";
    device.Share(+[] { });
    const std::string invitation = desktop.Opened();
    EXPECT_TRUE(invitation.starts_with("mailto:?subject=Bastionfall&body=")) << invitation;
    // The invitation ends with an empty line and then the link: %0A is a line break.
    EXPECT_TRUE(invitation.ends_with("%0A%0Ahttps%3A%2F%2Fa.b")) << invitation;

    for (const char* link : {"file:///etc/passwd", "http://a.b", "/bin/sh", "--help", ""})
        EXPECT_FALSE(device.OpenLink(link)) << link;
}

TEST(LocalUtilities, MailsSupportWhatItAsksForAnyway)
{
    const Desktop desktop;
    Player player;
    const_cast<GameSettings&>(*SettingsManager::Get<GameSettings>()).m_SupportMail = "help@a.b";
    player.Tap("Options");
    player.ComeTo("Options");
    player.Tap("Support");
    const std::string mail = desktop.Opened();
    EXPECT_TRUE(mail.starts_with("mailto:help%40a.b?subject=Bastionfall_")) << mail;
    EXPECT_NE(mail.find("%20%20N%2FA%20Linux&body="), std::string::npos)
        << mail << ": he has neither an account nor a victory";
}

TEST(LocalUtilities, KeepsLongTextsBesideTheMail)
{
    const Desktop desktop;
    TestGame game;
    const std::string journal(100'000, 'x');
    // The second round looks for a name that ends in "~2": another text gets a file of its own and
    // doesn't overwrite the one before.
    for (const char* number : {"", "~2"}) {
        game.Service<IPlatformUtilities>().SendToMail("Journal", journal);
        EXPECT_NE(desktop.Opened().find("subject=Journal%20Bastionfall%20"), std::string::npos);
        const auto files = eng::dataFiles().list(std::string("LogResources/Content_*") + number + ".txt");
        ASSERT_FALSE(files.empty());
        // The file has to hold all 100,000 characters, not a shortened text.
        EXPECT_EQ(eng::dataFiles().readText(files.back()), journal);
    }
}

} // namespace
} // namespace Corvane
