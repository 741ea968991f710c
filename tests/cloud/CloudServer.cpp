#include "cloud/CloudServer.h"

#include "engine/data/Crypto.h"
#include "engine/data/Text.h"

#include <fstream>

namespace Corvane {

namespace {

using Response = TestServer::Response;

Response Refuse(int status, const std::string& reason)
{
    return {status, eng::Json::object({{"error", eng::Json::object({{"message", reason}})}}).toText()};
}

std::string TokenOf(const std::string& id)
{
    return "token-of-" + id;
}

std::string TagOf(const eng::Json& value)
{
    return eng::toHex(eng::sha1(eng::bytesOf(value.toText())));
}

std::vector<std::string> Split(const std::string& path)
{
    std::vector<std::string> parts;
    for (size_t at = 0; at < path.size();) {
        const size_t end = std::min(path.find('/', at), path.size());
        if (end > at)
            parts.push_back(path.substr(at, end - at));
        at = end + 1;
    }
    return parts;
}

/// The members whose keys, as whole numbers, lie in the span that was asked for.
eng::Json Select(const eng::Json& all, const TestServer::Request& request)
{
    const auto numberOf = [](const std::string& text) { return std::stoi(text.substr(text[0] == '"')); };
    std::map<int, eng::Json> members;
    if (all.isObject())
        for (const auto& [key, value] : all.members())
            members[numberOf(key)] = value;
    eng::Json found;
    size_t left = std::stoul(request.Parameter("limitToFirst"));
    for (const auto& [key, value] : members)
        if (key >= numberOf(request.Parameter("startAt")) && key <= numberOf(request.Parameter("endAt"))
            && left > 0) {
            found[std::to_string(key)] = value;
            --left;
        }
    return found;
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
        [this](const Request&) {
            eng::Json entries = eng::Json::object();
            for (const auto& [key, value] : RemoteConfig)
                entries[key] = value;
            return Response{200, eng::Json::object({{"state", "UPDATE"}, {"entries", entries}}).toText()};
        });
    On("GET /v1/projects/bf/bootstrap", [this](const Request&) {
        return Response{200, Bootstrap.toText(), {{"Date", "Wed, 01 May 2024 12:00:00 GMT"}}};
    });
    for (const char* method : {"GET", "PUT", "PATCH", "DELETE"})
        On(std::string(method) + " /*", [this](const Request& request) { return UseDatabase(request); });
}

void CloudServer::Join(const std::filesystem::path& folder, const std::string& player) const
{
    const eng::Json services = eng::Json::object({
        {"Cloud",
            eng::Json::object({{"ApiKey", ApiKey}, {"ProjectId", "test"}, {"AppId", "1"},
                {"DatabaseUrl", Url()}, {"EmulatorUrl", Url()}})},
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
    return Read(path);
}

void CloudServer::Set(const std::string& path, eng::Json value)
{
    const auto hold = HoldHandlers();
    Write(path, std::move(value));
}

size_t CloudServer::AccountCount() const
{
    const auto hold = HoldHandlers();
    return m_Accounts.size();
}

eng::Json CloudServer::Read(const std::string& path) const
{
    const eng::Json* place = &m_Database;
    for (const std::string& part : Split(path)) {
        place = place->isObject() ? place->find(part) : nullptr;
        if (!place)
            return {};
    }
    return *place;
}

eng::Json& CloudServer::Place(const std::string& path)
{
    eng::Json* place = &m_Database;
    for (const std::string& part : Split(path)) {
        if (!place->isObject())
            *place = eng::Json::object();
        place = &(*place)[part];
    }
    return *place;
}

void CloudServer::Write(const std::string& path, eng::Json value)
{
    if (value.isNull()) // nothing is kept that is nothing
        Place(path.substr(0, path.rfind('/'))).remove(path.substr(path.rfind('/') + 1));
    else
        Place(path) = std::move(value);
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
        account
            = m_Accounts.emplace(mail, Account{password, "user" + std::to_string(m_Accounts.size())}).first;
    }
    if (account == m_Accounts.end())
        return Refuse(400, "EMAIL_NOT_FOUND");
    if (account->second.Password != password)
        return Refuse(400, "INVALID_PASSWORD");
    const std::string& id = account->second.Id;
    return {200,
        eng::Json::object(
            {{"localId", id}, {"idToken", TokenOf(id)}, {"refreshToken", id}, {"expiresIn", "3600"}})
            .toText()};
}

Response CloudServer::Renew(const Request& request) const
{
    const std::string id = request.Body.substr(request.Body.rfind('=') + 1);
    return {200,
        eng::Json::object(
            {{"user_id", id}, {"id_token", TokenOf(id)}, {"refresh_token", id}, {"expires_in", "3600"}})
            .toText()};
}

bool CloudServer::MayUse(const Request& request, const std::string& path) const
{
    if (request.Header("Authorization") == std::string("Bearer ") + MakersToken)
        return true;
    const std::vector<std::string> parts = Split(path);
    if (parts.size() >= 2 && parts[0] == "users")
        return request.Parameter("auth") == TokenOf(parts[1]);
    if (parts.size() >= 2 && parts[0] == "inboxes") {
        const bool isOwn = request.Parameter("auth") == TokenOf(parts[1].substr(parts[1].find(':') + 1));
        const bool isDeletion = request.Method == "PUT" && request.Body == "null" && parts.size() == 4;
        return request.Method == "GET" ? isOwn || !parts[1].starts_with("uid:") : isOwn && isDeletion;
    }
    return request.Method == "GET" && !parts.empty() && (parts[0] == "vd" || parts[0] == "online");
}

Response CloudServer::UseDatabase(const Request& request)
{
    if (!request.Path.ends_with(".json"))
        return {404};
    const std::string path = request.Path.substr(0, request.Path.size() - 5);
    if (!MayUse(request, path))
        return {401, R"({"error":"Permission denied"})"};
    const eng::Json before = Read(path);
    if (const std::string tag = request.Header("if-match"); !tag.empty() && tag != TagOf(before))
        return {412, before.toText(), {{"ETag", TagOf(before)}}};
    if (request.Method == "PUT")
        Write(path, eng::Json::parse(request.Body));
    if (request.Method == "DELETE")
        Write(path, {});
    if (request.Method == "PATCH") {
        const eng::Json changes = eng::Json::parse(request.Body);
        for (const auto& [place, value] : changes.members())
            Write(path + "/" + place, value);
    }
    const eng::Json now = request.Parameter("orderBy").empty() ? Read(path) : Select(Read(path), request);
    Response response{200, now.toText()};
    if (!request.Header("X-Firebase-ETag").empty())
        response.Headers.push_back({"ETag", TagOf(now)});
    return response;
}

} // namespace Corvane
