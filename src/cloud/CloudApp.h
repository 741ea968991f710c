#pragma once

#include "engine/types/Described.h"

#include <string>

namespace Corvane {

/// The cloud project that this game belongs to: the member "Cloud" of the device's services.json. It's known
/// before the settings are, for some of them come from there.
struct CloudApp {
    DESCRIBED(CloudApp)
    FIELD(std::string, ApiKey);
    FIELD(std::string, ProjectId);
    FIELD(std::string, AppId);
    FIELD(std::string, DatabaseUrl);
    FIELD(std::string, EmulatorUrl); // of a server on this machine that speaks like the cloud
    FIELD(std::string, CacheSalt); // with the next two, live data are encrypted on this device
    FIELD(std::string, CacheKey); // 8 characters
    FIELD(std::string, CacheVector); // 8 characters

    static CloudApp Load();
    bool Exists() const { return !ApiKey.empty() && !DatabaseUrl.empty(); }
    /// Where one of the cloud's interfaces is: "identitytoolkit.googleapis.com".
    std::string UrlOf(const std::string& host) const
    {
        return EmulatorUrl.empty() ? "https://" + host : EmulatorUrl + "/" + host;
    }
};

} // namespace Corvane
