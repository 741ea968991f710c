#pragma once

#include "engine/data/Json.h"
#include "web/TestServer.h"

#include <filesystem>

namespace Corvane {

/// Speaks like the game's cloud, and is as strict: accounts with passwords and tokens, a database that lets
/// players see and change only what is theirs, with ETags, and a remote configuration. Also the backend.
class CloudServer : public TestServer {
public:
    static constexpr const char* ApiKey = "the-project's-key";
    static constexpr const char* MakersToken = "makers-only";

    CloudServer();
    ~CloudServer() { Go(); } // before what answers are made of is gone

    /// Tells the game in that folder of this server, and who its platform says the player is.
    void Join(const std::filesystem::path& folder, const std::string& player) const;

    eng::Json Get(const std::string& path) const; // of the database: "users/..."
    void Set(const std::string& path, eng::Json value);
    size_t AccountCount() const;

    std::map<std::string, std::string> RemoteConfig{};
    eng::Json Bootstrap = eng::Json::object();
    eng::Json InboxKey; // whose letters the game trusts

private:
    struct Account {
        std::string Password, Id;
    };
    // These run while requests are answered, one at a time.
    Response SignIn(const Request& request, bool isNew);
    Response Renew(const Request& request) const;
    Response UseDatabase(const Request& request);
    bool MayUse(const Request& request, const std::string& path) const;
    eng::Json Read(const std::string& path) const;
    void Write(const std::string& path, eng::Json value);
    eng::Json& Place(const std::string& path);

    std::map<std::string, Account> m_Accounts; // by their mails
    eng::Json m_Database = eng::Json::object();
};

} // namespace Corvane
