#include "cloud/CloudServer.h"

#include "engine/base/Error.h"

#include <algorithm>
#include <fnmatch.h>
#include <fstream>

namespace Corvane {

namespace {

using Response = TestServer::Response;

constexpr std::string_view NewPlace = "/new-place";

Response Refuse(int status, const std::string& reason)
{
    return {status, eng::Json::object({{"error", eng::Json::object({{"message", reason}})}}).toText()};
}

std::vector<std::string> Split(const std::string& path)
{
    std::vector<std::string> parts{""};
    for (const char c : path)
        if (c != '/')
            parts.back() += c;
        else if (!parts.back().empty())
            parts.emplace_back();
    return parts;
}

} // namespace

CloudServer::CloudServer()
{
    const std::string accounts = "POST /identitytoolkit.googleapis.com/v1/accounts:";
    On(accounts + "signInWithPassword", [this](const Request& request) { return SignIn(request, false); });
    On(accounts + "signUp", [this](const Request& request) { return SignIn(request, true); });
    On("POST /securetoken.googleapis.com/v1/token",
        [this](const Request& request) { return Renew(request); });
    On("POST /firebaseremoteconfig.googleapis.com/v1/projects/test/namespaces/firebase:fetch",
        [this](const Request& request) {
            const auto config = m_RemoteConfigs.find(eng::Json::parse(request.Body)["appId"].asText());
            const eng::Json entries = config == m_RemoteConfigs.end() ? eng::Json::object() : config->second;
            return Response{200, eng::Json::object({{"state", "UPDATE"}, {"entries", entries}}).toText()};
        });
    On("GET /v1/projects/bf/bootstrap", [this](const Request&) {
        return Response{200, m_Bootstrap.toText(), {{"Date", "Wed, 01 May 2024 12:00:00 GMT"}}};
    });
    for (const char* method : {"GET", "PUT", "PATCH", "DELETE"})
        On(std::string(method) + " /*", [this](const Request& request) { return UseDatabase(request); });
}

void CloudServer::Join(
    const std::filesystem::path& folder, const std::string& player, const std::string& appId) const
{
    const eng::Json services = eng::Json::object({
        {"Cloud",
            eng::Json::object({{"ApiKey", ApiKey}, {"ProjectId", "test"}, {"AppId", appId},
                {"DatabaseUrl", Url() + "/?ns=test"}, {"EmulatorUrl", Url()}})},
        {"Firebase", eng::Json::object({{"m_Mail", "players.test"}})},
        {"GameServices", eng::Json::object({{"m_LocalPlayer", player}})},
        {"Backend", eng::Json::object({{"m_Hostname", Host()}, {"m_Port", Port()}})},
        {"Connectivity",
            eng::Json::object({{"m_PrimaryProbeUrls", eng::Json::list({Url() + "/online.json"})},
                {"m_ProbeMethod", "GET"}, {"m_BackupProbeUrls", eng::Json::list()}})},
        {"InboxKey", InboxKey},
    });
    std::filesystem::create_directories(folder / "local");
    std::ofstream(folder / "local/services.json") << services.toText();
}

eng::Json CloudServer::Get(const std::string& path) const
{
    const auto hold = HoldHandlers();
    return m_Database.Get(path);
}

void CloudServer::Set(const std::string& path, const eng::Json& value)
{
    const auto hold = HoldHandlers();
    m_Database.Set(path, value);
}

size_t CloudServer::AccountCount() const
{
    const auto hold = HoldHandlers();
    return m_Accounts.size();
}

void CloudServer::RemoveAccounts()
{
    const auto hold = HoldHandlers();
    m_Accounts.clear();
}

void CloudServer::RefuseTokens()
{
    const auto hold = HoldHandlers();
    ++m_TokenAge;
}

void CloudServer::RefuseData(int status, const std::string& folder)
{
    const auto hold = HoldHandlers();
    m_Refusal = status;
    m_RefusedFolder = "/" + folder;
}

void CloudServer::MoveData()
{
    const auto hold = HoldHandlers();
    m_HasMoved = true;
}

void CloudServer::SetBootstrap(const std::string& json)
{
    const auto hold = HoldHandlers();
    m_Bootstrap = eng::Json::parse(json);
}

void CloudServer::SetRemoteConfig(const std::string& key, const std::string& value, const std::string& appId)
{
    const auto hold = HoldHandlers();
    m_RemoteConfigs[appId][key] = value;
}

std::string CloudServer::TokenOf(const std::string& id) const
{
    return "token" + std::to_string(m_TokenAge) + "-of-" + id;
}

/// Throws for a token that isn't good, or no longer.
std::string CloudServer::IdOf(const std::string& token) const
{
    const size_t mark = token.find("-of-");
    if (token.empty())
        return "";
    if (!token.starts_with("token") || mark == std::string::npos)
        throw std::invalid_argument("Could not parse auth token.");
    const std::string id = token.substr(mark + 4);
    if (token != TokenOf(id))
        throw std::invalid_argument("Auth token is expired");
    return id;
}

Response CloudServer::SignIn(const Request& request, bool isNew)
{
    if (request.Parameter("key") != ApiKey)
        return Refuse(400, "API_KEY_INVALID");
    const eng::Json body = eng::Json::parse(request.Body);
    const std::string mail = body["email"].asText(), password = body["password"].asText();
    auto account = m_Accounts.find(mail);
    if (isNew) {
        if (account != m_Accounts.end())
            return Refuse(400, "EMAIL_EXISTS");
        if (password.size() < 6)
            return Refuse(400, "WEAK_PASSWORD : Password should be at least 6 characters");
        account = m_Accounts.emplace(mail, Account{password, "user" + std::to_string(m_NextId++)}).first;
    }
    if (account == m_Accounts.end() || account->second.Password != password)
        return Refuse(400, "INVALID_LOGIN_CREDENTIALS");
    const std::string& id = account->second.Id;
    return {200,
        eng::Json::object({{"localId", id}, {"idToken", TokenOf(id)}, {"refreshToken", "refresh-" + id},
                              {"expiresIn", "3600"}})
            .toText()};
}

Response CloudServer::Renew(const Request& request) const
{
    constexpr std::string_view Begin = "grant_type=refresh_token&refresh_token=refresh-";
    if (!request.Body.starts_with(Begin))
        return Refuse(400, "INVALID_REFRESH_TOKEN");
    const std::string id = request.Body.substr(Begin.size());
    if (std::ranges::none_of(m_Accounts, [&](const auto& entry) { return entry.second.Id == id; }))
        return Refuse(400, "USER_NOT_FOUND");
    return {200,
        eng::Json::object({{"user_id", id}, {"id_token", TokenOf(id)}, {"refresh_token", "refresh-" + id},
                              {"expires_in", "3600"}})
            .toText()};
}

// The two follow the rules that docs/servers.md gives for the real database.

bool CloudServer::MayRead(const std::string& path, const std::string& id)
{
    const std::vector<std::string> parts = Split(path);
    constexpr const char* ForEverybody[] = {"/online", "/vd/v1/meta/versions/?*/released_cl", "/vd/v1/toc/?*",
        "/vd/v1/objects/?*/?*", "/vd/v1/experiments/active"};
    const auto fits = [&](const char* place) { return fnmatch(place, path.c_str(), FNM_PATHNAME) == 0; };
    if (std::ranges::any_of(ForEverybody, fits))
        return true;
    if (parts[0] == "users")
        return parts.size() >= 2 && !id.empty() && parts[1] == id;
    if (parts[0] == "inboxes")
        return parts.size() >= 2 && !id.empty() && (!parts[1].starts_with("uid:") || parts[1] == "uid:" + id);
    return false;
}

bool CloudServer::MayWrite(const CloudDatabase::Change& change, const std::string& id)
{
    const std::vector<std::string> parts = Split(change.Path);
    if (id.empty() || parts.size() < 2)
        return false;
    if (parts[0] == "inboxes")
        return parts[1] == "uid:" + id && parts.size() == 4 && parts[2] == "messages"
            && change.Value.isNull();
    return parts[0] == "users" && parts[1] == id;
}

Response CloudServer::UseDatabase(const Request& request)
{
    const auto refuse = [](int status, const std::string& reason) {
        return Response{status, eng::Json::object({{"error", reason}}).toText()};
    };
    if (!request.Path.ends_with(".json"))
        return {404};
    const bool isAtNewPlace = request.Path.starts_with(NewPlace);
    if (m_HasMoved && !isAtNewPlace)
        return {307, "", {{"Location", Url() + std::string(NewPlace) + request.Target}}};
    std::string path = request.Path.substr(0, request.Path.size() - 5);
    if (isAtNewPlace)
        path.erase(0, NewPlace.size());
    const bool isMaker = request.Header("Authorization") == std::string("Bearer ") + MakersToken;
    if (!request.Parameter("auth").empty() && request.Parameter("ns") != "test")
        return refuse(404, "There is no such database");
    if (m_Refusal != 0 && !isMaker && path.starts_with(m_RefusedFolder))
        return refuse(m_Refusal, "Permission denied");
    try {
        const std::string id = isMaker ? "" : IdOf(request.Parameter("auth"));
        const std::vector<CloudDatabase::Change> changes = CloudDatabase::ReadChanges(request, path);
        const bool mayDoIt = isMaker
            || (request.Method == "GET"
                    ? MayRead(path, id)
                    : std::ranges::all_of(changes, [&](const auto& change) { return MayWrite(change, id); }));
        return mayDoIt ? m_Database.Answer(request, path, changes) : refuse(401, "Permission denied");
    } catch (const std::invalid_argument& error) {
        return refuse(401, error.what());
    }
}

} // namespace Corvane
