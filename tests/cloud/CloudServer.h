#pragma once

#include "cloud/CloudDatabase.h"

#include <filesystem>

namespace Corvane {

/// Speaks like the game's cloud, and is as strict: accounts with passwords and tokens, a database that lets
/// players see and change only what is theirs, and a remote configuration. Also the backend.
class CloudServer : public TestServer {
public:
    static constexpr const char* ApiKey = "the-project's-key";
    static constexpr const char* MakersToken = "makers-only";

    CloudServer();
    ~CloudServer() { Go(); } // before what answers are made of is gone

    static constexpr const char* AppId = "1"; // as most devices know the game

    /// Tells the game in that folder of this server, and who its platform says the player is.
    void Join(const std::filesystem::path& folder, const std::string& player,
        const std::string& appId = AppId) const;

    eng::Json Get(const std::string& path) const; // of the database: "users/..."
    void Set(const std::string& path, const eng::Json& value);
    /// The status with which the database refuses players whatever they ask of that folder, while they can
    /// sign in; 0: none.
    void RefuseData(int status, const std::string& folder = "");
    void MoveData(); // whoever asks for it at the old place is sent on

    void SetBootstrap(const std::string& json); // what the backend tells games that start
    /// For the devices that have joined with that id.
    void SetRemoteConfig(const std::string& key, const std::string& value, const std::string& appId = AppId);

    size_t AccountCount() const;
    void RemoveAccounts(); // as their makers could
    void RefuseTokens(); // all that were given so far: their time is over

    eng::Json InboxKey; // whose letters the game trusts, for who joins

private:
    struct Account {
        std::string Password, Id;
    };
    // These run while requests are answered, one at a time.
    Response SignIn(const Request& request, bool isNew);
    Response Renew(const Request& request) const;
    Response UseDatabase(const Request& request);
    std::string TokenOf(const std::string& id) const;
    std::string IdOf(const std::string& token) const;
    static bool MayRead(const std::string& path, const std::string& id);
    static bool MayWrite(const CloudDatabase::Change& change, const std::string& id);

    std::map<std::string, Account> m_Accounts; // by their mails
    int m_NextId = 0;
    int m_TokenAge = 0;
    int m_Refusal = 0;
    std::string m_RefusedFolder;
    bool m_HasMoved = false;
    eng::Json m_Bootstrap = eng::Json::object();
    std::map<std::string, eng::Json> m_RemoteConfigs; // by app ids
    CloudDatabase m_Database;
};

} // namespace Corvane
