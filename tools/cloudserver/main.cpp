#include "cloud/CloudServer.h"
#include "designer/LetterWriter.h"
#include "designer/TemporaryFolder.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Files.h"
#include "engine/data/Format.h"
#include "settings/LocalServices.h"

#include <csignal>
#include <cstdio>
#include <ctime>
#include <fstream>

using namespace Corvane;
namespace fs = std::filesystem;

namespace {

constexpr const char* Help = R"(tools/cloud PLAYER [FOLDER...]   a cloud on this machine, until Ctrl+C

The game signs in as PLAYER (six letters or more). Each FOLDER is one more device, which is played with
XDG_DATA_HOME=FOLDER ./run

summer=b behind PLAYER or a FOLDER puts this device into variant b of the experiment summer:
tools/cloud anna-of-the-wall /tmp/tablet summer=b
)";

/// What the backend tells games that start: by its date they set their clocks.
CloudServer::Response Bootstrap()
{
    const eng::DateTime now = eng::DateTime::ofUnixSeconds(std::time(nullptr));
    return {200, R"({"featureFlags": {"versioned_data": true, "inbox": true}})",
        {{"Date", eng::format("{0:" + std::string(eng::HttpDate) + "}", now)}}};
}

/// Where a device learns of the cloud, for as long as that is there.
class Guest {
public:
    Guest(const CloudServer& server, const fs::path& folder, const std::string& player,
        const std::string& appId)
        : m_File(folder / LocalServicesFile)
    {
        if (fs::exists(m_File))
            throw std::runtime_error(m_File.string() + " exists already: it may name another cloud");
        server.Join(folder, player, appId);
    }
    Guest(const Guest&) = delete;
    ~Guest() { fs::remove(m_File); }

private:
    fs::path m_File;
};

} // namespace

int main(int count, char** words)
{
    if (count < 2 || std::string_view(words[1]).size() < 6) {
        std::fputs(Help, stderr);
        return EXIT_FAILURE;
    }
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    sigaddset(&ends, SIGHUP); // its terminal was closed
    pthread_sigmask(SIG_BLOCK, &ends, nullptr); // before the server has threads
    try {
        CloudServer server;
        server.On("GET /v1/projects/bf/bootstrap", [](const auto&) { return Bootstrap(); });
        const TemporaryFolder secrets;
        const std::string keyFile = secrets.Path() + "/inbox-key.pem";
        const InboxSigner signer = InboxSigner::Create();
        signer.Write(keyFile);
        server.InboxKey = eng::toJson(signer.PublicKey());
        std::vector<std::unique_ptr<Guest>> guests;
        std::string appId; // each device has one, so that it can be in other experiments than the rest
        const auto invite = [&](const fs::path& folder) {
            appId = server.Port() + "-" + std::to_string(guests.size());
            guests.push_back(std::make_unique<Guest>(server, folder, words[1], appId));
        };
        invite(eng::userDataFolder("bastionfall"));
        for (const std::string_view word : std::span(words + 2, words + count))
            if (const size_t mark = word.find('='); mark != word.npos)
                server.SetRemoteConfig(
                    "vd_exp_" + std::string(word.substr(0, mark)), std::string(word.substr(mark + 1)), appId);
            else
                invite(fs::path(word) / "bastionfall");
        std::printf("The cloud is at %s\nTo publish settings there, or send letters:\n"
                    "export BASTIONFALL_DATABASE=%s BASTIONFALL_TOKEN=%s BASTIONFALL_PROJECT=test "
                    "BASTIONFALL_INBOX_KEY=%s\n"
                    "tools/settings publish HEAD \"a note\"\n"
                    "tools/settings letter everybody \"Hello!\" Items/Currencies/Gems 20\n",
            server.Url().c_str(), server.Url().c_str(), CloudServer::MakersToken, keyFile.c_str());
        std::fflush(stdout);
        int signal = 0;
        sigwait(&ends, &signal);
    } catch (const std::exception& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return EXIT_FAILURE;
    }
    return EXIT_SUCCESS;
}
