#pragma once

#include "cloud/live/VersionedData.h"

#include <optional>

namespace Corvane {

/// What this device has of live data: payloads by their hashes, and which layers are active. A file that is
/// damaged or of another form counts as missing, and so do layers that were made for another version of the
/// game: their lists would hide what is new in this one.
class DataCache {
public:
    /// One folder for each cloud.
    DataCache(std::string folder, std::string appVersion)
        : m_Folder(std::move(folder))
        , m_AppVersion(std::move(appVersion))
    {
    }

    /// A hash names a file, so it must be one.
    static bool IsHash(std::string_view text);
    static std::string HashOf(std::string_view payload);

    std::optional<std::string> Load(const std::string& hash) const; // none too when it's damaged
    void Store(const std::string& hash, std::string_view payload) const;

    DataLayers LoadLayers() const; // without those that lack a payload
    /// From now on these count. Payloads that none of them uses are deleted.
    void Activate(const DataLayers& layers) const;

private:
    std::string FileOf(const std::string& hash) const { return m_Folder + "/CachedData/" + hash; }
    std::string LayersFile() const { return m_Folder + "/VDM_ActiveTOC.json"; }

    std::string m_Folder, m_AppVersion;
};

} // namespace Corvane
