#pragma once

#include "engine/web/Web.h"

#include <functional>
#include <optional>

namespace Corvane {

/// A place in the cloud's database, and who asks.
struct CloudEnvironmentConfig {
    std::string ServiceUri; // may end in a query, which every request repeats: "?ns=..." of an emulator
    std::string RootPath{}; // the folder that all paths are relative to
    std::string AppVersion{}; // whose released data is wanted
    std::string AuthToken{}; // of a signed-in player; may be empty
    /// Gets the token that was refused, and answers a better one or none; the request is then sent once more.
    std::function<eng::Task<std::string>(std::string)> RenewAuthToken{};
    int RequestTimeoutSeconds = 30;
    std::string AccessToken{}; // of a maker who publishes; may be empty
    std::string Author{}; // as records of publishing name them
};

/// A failure that may pass: no connection, a server in trouble, too many questions.
class VersionedDataTransientException final : public eng::Error {
public:
    explicit VersionedDataTransientException(const std::string& message)
        : eng::Error(eng::ErrorKind::Network, message)
    {
    }
};

/// JSON in the cloud's database, and the mark of its state.
struct CloudValue {
    std::string Json; // "null" where nothing is
    std::string ETag;
};

/// Reads and writes the cloud's database over its REST interface. Every failure is thrown, and no message
/// holds a token.
class FirebaseRestClient {
public:
    explicit FirebaseRestClient(CloudEnvironmentConfig config);

    eng::Task<std::string> GetStringAsync(
        std::string_view path, std::string_view query = {}, eng::CancelToken token = {}) const;
    eng::Task<CloudValue> GetStringWithETagAsync(std::string_view path, eng::CancelToken token = {}) const;
    eng::Task<> PutStringAsync(std::string_view path, std::string json, eng::CancelToken token = {}) const;
    /// Members whose names are paths are written together.
    eng::Task<> PatchStringAsync(std::string_view path, std::string json, eng::CancelToken token = {}) const;
    /// Only in place of the value with that mark: else what is there now comes back, and nothing is written.
    eng::Task<std::optional<CloudValue>> PutStringIfMatchAsync(
        std::string_view path, std::string json, std::string etag, eng::CancelToken token = {}) const;
    eng::Task<> DeleteAsync(std::string_view path, eng::CancelToken token = {}) const;

    std::string BuildUrl(std::string_view path, std::string_view query = {}) const;
    /// A key can't hold "/", so an id with several parts has "~" there.
    static std::string EscapeKey(std::string_view fullId);
    static std::string UnescapeKey(std::string_view safeId);

private:
    eng::WebRequest Request(const char* method, std::string_view path, std::string json = {}) const;

    CloudEnvironmentConfig m_Config;
    std::string m_Query; // of the service's address
};

/// Changes a number that others may be changing too; where none is yet it's 0. Answers the new one.
eng::Task<int64_t> UpdateNumber(
    FirebaseRestClient client, std::string path, std::function<int64_t(int64_t)> update);

} // namespace Corvane
