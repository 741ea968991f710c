#pragma once

#include "settings/SettingObject.h"

namespace Corvane {

/// Where the maker's backend is, and how it's called. Where players have none, `m_Hostname` is empty.
class BackendSetting final : public SettingObject, public ILocatorSettings {
    DESCRIBED(BackendSetting, SettingObject)
public:
    FIELD(std::string, m_Hostname) = "localhost";
    FIELD(std::string, m_Port) = "8080"; // empty: the protocol's own
    FIELD(std::string, m_Protocol) = "http";
    FIELD(std::string, m_ApiKey); // a secret: the player's services.json holds it, never a log
    FIELD(std::string, m_Project) = "bf";
    FIELD(int, m_Timeout) = 10; // whole seconds

    bool HasServer() const { return !m_Hostname.empty(); }
    std::string UrlBase() const
    {
        return m_Protocol + "://" + m_Hostname + (m_Port.empty() ? "" : ":") + m_Port;
    }
    /// Where all that concerns this game begins.
    std::string ProjectUrl() const { return UrlBase() + "/v1/projects/" + m_Project; }
};

} // namespace Corvane
