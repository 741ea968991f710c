#include "cloud/database/FirebaseRestClient.h"

#include "core/LinkText.h"
#include "engine/data/Format.h"
#include "engine/data/Json.h"

#include <algorithm>

namespace Corvane {

namespace {

using Outcome = eng::WebAnswer::Outcome;
constexpr int Unauthorised = 401; // the token is of no use any more, or the player has no right
constexpr int HasChanged = 412; // the value isn't the one that was to be replaced
constexpr int MaxConditionalWrites = 10;
constexpr size_t LongestDetail = 200; // of an answer that goes to the log: it may be somebody's saved game

std::string_view WithoutSlashes(std::string_view text)
{
    while (text.starts_with('/'))
        text.remove_prefix(1);
    while (text.ends_with('/'))
        text.remove_suffix(1);
    return text;
}

std::string WithoutQuery(const std::string& url)
{
    return url.substr(0, url.find('?'));
}

std::string WithToken(const std::string& url, const std::string& token)
{
    return token.empty() ? url : url + (url.find('?') == url.npos ? '?' : '&') + "auth=" + token;
}

eng::Task<eng::WebAnswer> Send(
    CloudEnvironmentConfig config, eng::WebRequest request, eng::CancelToken token, int accepted = 0)
{
    const std::string url = request.url, place = WithoutQuery(url);
    request.url = WithToken(url, config.AuthToken);
    eng::WebAnswer answer = co_await eng::Web::current().send(request, token);
    if (answer.status == Unauthorised && config.RenewAuthToken) {
        const std::string renewed = co_await config.RenewAuthToken(config.AuthToken);
        request.url = WithToken(url, renewed);
        if (!renewed.empty())
            answer = co_await eng::Web::current().send(std::move(request), std::move(token));
    }
    const int status = answer.status;
    if (answer.isSuccess() || (accepted != 0 && status == accepted))
        co_return answer;
    const std::string detail
        = answer.body.empty() ? "" : "\n  Firebase: " + answer.body.substr(0, LongestDetail);
    const std::string message = eng::format(
        "Firebase REST request failed ({0}): {1} [{2}]{3}", status, answer.error, place, detail);
    const bool isPassing
        = answer.outcome != Outcome::Refusal || status == 408 || status == 429 || status >= 500;
    if (isPassing)
        throw VersionedDataTransientException(message);
    throw eng::Error(eng::ErrorKind::Network, message);
}

eng::Task<std::string> BodyOf(eng::Task<eng::WebAnswer> exchange)
{
    co_return (co_await std::move(exchange)).body;
}

eng::Task<> EndOf(eng::Task<eng::WebAnswer> exchange)
{
    co_await std::move(exchange);
}

CloudValue ValueOf(eng::WebAnswer answer, const std::string& place)
{
    const std::string etag(answer.header("ETag"));
    if (etag.empty())
        throw eng::Error(eng::ErrorKind::InvalidData, "Firebase sent no ETag [" + place + "]");
    return {std::move(answer.body), etag};
}

eng::Task<CloudValue> TaggedBodyOf(eng::Task<eng::WebAnswer> exchange, std::string place)
{
    co_return ValueOf(co_await std::move(exchange), place);
}

eng::Task<std::optional<CloudValue>> EndOfPutIfMatch(eng::Task<eng::WebAnswer> exchange, std::string place)
{
    eng::WebAnswer answer = co_await std::move(exchange);
    if (answer.status != HasChanged)
        co_return std::nullopt;
    co_return ValueOf(std::move(answer), place);
}

} // namespace

FirebaseRestClient::FirebaseRestClient(CloudEnvironmentConfig config)
    : m_Config(std::move(config))
{
    std::string& service = m_Config.ServiceUri;
    if (const size_t mark = service.find('?'); mark != service.npos) {
        m_Query = service.substr(mark + 1);
        service.resize(mark);
    }
    while (service.ends_with('/'))
        service.pop_back();
    m_Config.RootPath = WithoutSlashes(m_Config.RootPath);
}

std::string FirebaseRestClient::BuildUrl(std::string_view path, std::string_view query) const
{
    std::string url = m_Config.ServiceUri;
    if (!m_Config.RootPath.empty() || path.empty())
        url += "/" + m_Config.RootPath;
    while (!path.empty()) {
        const size_t end = std::min(path.find('/'), path.size());
        url += "/" + ToLinkText(path.substr(0, end));
        path.remove_prefix(std::min(end + 1, path.size()));
    }
    url += ".json";
    char mark = '?';
    for (const std::string_view part : {query, std::string_view(m_Query)})
        if (!part.empty())
            url += std::exchange(mark, '&') + std::string(part);
    return url;
}

std::string FirebaseRestClient::EscapeKey(std::string_view fullId)
{
    std::string key(fullId);
    std::ranges::replace(key, '/', '~');
    return key;
}

std::string FirebaseRestClient::UnescapeKey(std::string_view safeId)
{
    std::string id(safeId);
    std::ranges::replace(id, '~', '/');
    return id;
}

eng::WebRequest FirebaseRestClient::Request(const char* method, std::string_view path, std::string json) const
{
    eng::WebRequest request{.url = BuildUrl(path),
        .method = method,
        .body = std::move(json),
        .timeout = double(m_Config.RequestTimeoutSeconds)};
    if (!request.body.empty())
        request.setHeader("Content-Type", "application/json");
    if (!m_Config.AccessToken.empty())
        request.setHeader("Authorization", "Bearer " + m_Config.AccessToken);
    return request;
}

eng::Task<std::string> FirebaseRestClient::GetStringAsync(
    std::string_view path, std::string_view query, eng::CancelToken token) const
{
    eng::WebRequest request = Request("GET", path);
    request.url = BuildUrl(path, query);
    return BodyOf(Send(m_Config, std::move(request), std::move(token)));
}

eng::Task<CloudValue> FirebaseRestClient::GetStringWithETagAsync(
    std::string_view path, eng::CancelToken token) const
{
    eng::WebRequest request = Request("GET", path);
    request.setHeader("X-Firebase-ETag", "true");
    std::string place = request.url;
    return TaggedBodyOf(Send(m_Config, std::move(request), std::move(token)), std::move(place));
}

eng::Task<> FirebaseRestClient::PutStringAsync(
    std::string_view path, std::string json, eng::CancelToken token) const
{
    return EndOf(Send(m_Config, Request("PUT", path, std::move(json)), std::move(token)));
}

eng::Task<> FirebaseRestClient::PatchStringAsync(
    std::string_view path, std::string json, eng::CancelToken token) const
{
    return EndOf(Send(m_Config, Request("PATCH", path, std::move(json)), std::move(token)));
}

eng::Task<std::optional<CloudValue>> FirebaseRestClient::PutStringIfMatchAsync(
    std::string_view path, std::string json, std::string etag, eng::CancelToken token) const
{
    if (etag.empty())
        throw eng::Error(
            eng::ErrorKind::Argument, "A conditional write needs the ETag of the value it replaces. (etag)");
    eng::WebRequest request = Request("PUT", path, std::move(json));
    request.setHeader("if-match", etag);
    std::string place = request.url;
    return EndOfPutIfMatch(
        Send(m_Config, std::move(request), std::move(token), HasChanged), std::move(place));
}

eng::Task<> FirebaseRestClient::DeleteAsync(std::string_view path, eng::CancelToken token) const
{
    return EndOf(Send(m_Config, Request("DELETE", path), std::move(token)));
}

eng::Task<int64_t> UpdateNumber(
    FirebaseRestClient client, std::string path, std::function<int64_t(int64_t)> update)
{
    CloudValue value = co_await client.GetStringWithETagAsync(path);
    for (int attempt = 0; attempt < MaxConditionalWrites; ++attempt) {
        const eng::Json number = eng::Json::parse(value.Json);
        const int64_t current = number.isNull() ? 0 : number.asInteger(), wanted = update(current);
        if (wanted == current)
            co_return wanted;
        const std::optional<CloudValue> other
            = co_await client.PutStringIfMatchAsync(path, std::to_string(wanted), value.ETag);
        if (!other)
            co_return wanted;
        value = *other;
    }
    throw VersionedDataTransientException(
        path + " kept changing during " + std::to_string(MaxConditionalWrites) + " attempts to update it.");
}

} // namespace Corvane
