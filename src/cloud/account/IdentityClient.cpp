#include "cloud/account/IdentityClient.h"

#include "core/LinkText.h"
#include "engine/base/Log.h"
#include "engine/data/Json.h"
#include "engine/tasks/Time.h"

#include <algorithm>
#include <charconv>

namespace Corvane {

namespace {

constexpr double Timeout = 6; // seconds: the start waits for it

/// The interfaces write whole numbers as texts.
double SecondsOf(const eng::Json& value)
{
    int seconds = 0;
    const std::string text = value.isText() ? value.asText() : value.toText();
    std::from_chars(text.data(), text.data() + text.size(), seconds);
    return seconds;
}

/// The code that a refusal gives: "EMAIL_NOT_FOUND". Never the rest of it, which may quote what was sent.
std::string ReasonOf(const eng::WebAnswer& answer)
{
    try {
        const eng::Json json = eng::Json::parse(answer.body);
        const std::string message = json["error"]["message"].asText();
        return message.substr(0, message.find(' '));
    } catch (const eng::Error&) {
        return answer.error;
    }
}

/// These say nothing of whether there is such an account, or that there is one.
bool LeavesOpen(std::string_view reason)
{
    constexpr std::string_view reasons[] = {"TOO_MANY_ATTEMPTS_TRY_LATER", "QUOTA_EXCEEDED", "USER_DISABLED"};
    return std::ranges::count(reasons, reason) > 0;
}

/// None for a refusal.
eng::Task<std::optional<eng::Json>> Ask(eng::WebRequest request, std::string what)
{
    request.method = "POST";
    request.timeout = Timeout;
    const double sentAt = eng::sinceStart();
    const eng::WebAnswer answer = co_await eng::Web::current().send(std::move(request));
    if (answer.outcome == eng::WebAnswer::Outcome::Refusal && answer.status < 500) {
        const std::string reason = ReasonOf(answer);
        if (answer.status != 400 || LeavesOpen(reason)) // others come from whoever stands between
            throw eng::Error(eng::ErrorKind::Network, "cloud account: no " + what + ": " + reason);
        eng::logInfo("cloud account: no " + what + ": " + reason);
        co_return std::nullopt;
    }
    if (!answer.isSuccess())
        throw eng::Error(eng::ErrorKind::Network, "cloud account: no " + what + ": " + answer.error);
    try {
        eng::Json json = eng::Json::parse(answer.body);
        json["sentAt"] = sentAt;
        co_return json;
    } catch (const eng::Error&) { // its message may quote a token
        throw eng::Error(eng::ErrorKind::Network, "cloud account: no " + what + ": the answer is nonsense");
    }
}

std::optional<CloudUser> ReadUser(const std::optional<eng::Json>& json, const char* id, const char* idToken,
    const char* refreshToken, const char* expiry)
{
    if (!json)
        return {};
    const eng::Json& answer = *json;
    if (!answer[id].isText() || !answer[idToken].isText() || !answer[refreshToken].isText())
        throw eng::Error(eng::ErrorKind::Network, "cloud account: the answer names no user");
    return CloudUser{answer[id].asText(), answer[idToken].asText(), answer[refreshToken].asText(),
        answer["sentAt"].asFloat() + SecondsOf(answer[expiry])};
}

eng::Task<std::optional<CloudUser>> AskWithMail(
    CloudApp app, std::string method, std::string mail, std::string password)
{
    const eng::Json body
        = eng::Json::object({{"email", mail}, {"password", password}, {"returnSecureToken", true}});
    const auto answer = co_await Ask({.url = app.UrlOf("identitytoolkit.googleapis.com")
                                             + "/v1/accounts:" + method + "?key=" + ToLinkText(app.ApiKey),
                                         .headers = {{"Content-Type", "application/json"}},
                                         .body = body.toText()},
        method);
    co_return ReadUser(answer, "localId", "idToken", "refreshToken", "expiresIn");
}

eng::Task<std::optional<CloudUser>> AskForToken(CloudApp app, CloudUser user)
{
    const auto answer = co_await Ask(
        {.url = app.UrlOf("securetoken.googleapis.com") + "/v1/token?key=" + ToLinkText(app.ApiKey),
            .headers = {{"Content-Type", "application/x-www-form-urlencoded"}},
            .body = "grant_type=refresh_token&refresh_token=" + ToLinkText(user.RefreshToken)},
        "new token");
    co_return ReadUser(answer, "user_id", "id_token", "refresh_token", "expires_in");
}

} // namespace

eng::Task<std::optional<CloudUser>> IdentityClient::SignIn(std::string mail, std::string password) const
{
    return AskWithMail(m_App, "signInWithPassword", std::move(mail), std::move(password));
}

eng::Task<std::optional<CloudUser>> IdentityClient::CreateUser(std::string mail, std::string password) const
{
    return AskWithMail(m_App, "signUp", std::move(mail), std::move(password));
}

eng::Task<std::optional<CloudUser>> IdentityClient::Refresh(CloudUser user) const
{
    return AskForToken(m_App, std::move(user));
}

} // namespace Corvane
