#pragma once

#include "cloud/live/DataStorage.h"
#include "cloud/live/VersionedData.h"

namespace Corvane {

/// What this device has of live data: payloads by their hashes, and which layers are active. A text that is
/// damaged or of another form counts as missing, and so do layers that were made for another version of the
/// game: their lists would hide what is new in this one.
class DataCache {
public:
    DataCache(std::unique_ptr<IDataStorage> storage, std::string appVersion, WarnMakers warn)
        : m_Storage(std::move(storage))
        , m_AppVersion(std::move(appVersion))
        , m_Warn(std::move(warn))
    {
    }

    /// A hash names a file, so it must be one.
    static bool IsHash(std::string_view text);
    static std::string HashOf(std::string_view payload);

    std::optional<std::string> Load(const std::string& hash) const; // none too when it's damaged
    eng::Task<> Store(std::string hash, std::string payload) const;

    /// The base without the objects whose payloads are missing, and no experiment that lacks one.
    DataLayers LoadLayers() const;
    /// Once written these count: a game that is killed before goes on with what it had. All their payloads
    /// must be stored; those that none of them uses are deleted.
    eng::Task<> Activate(DataLayers layers) const;

private:
    std::unique_ptr<IDataStorage> m_Storage;
    std::string m_AppVersion;
    WarnMakers m_Warn;
};

} // namespace Corvane
