#pragma once

#include "cloud/live/DataCache.h"
#include "cloud/live/FirebaseCloudService.h"
#include "settings/SettingsLoadPatcher.h"

namespace Corvane {

class IRemoteConfigService;

/// Brings this device up to date with the live data of its cloud. What is active changes only when all of the
/// new data has arrived whole; it counts when the settings load next.
class VersionedDataManager {
public:
    /// `config` tells the player's experiments; without it there are none.
    VersionedDataManager(CloudEnvironmentConfig cloud, std::unique_ptr<IDataStorage> storage,
        IRemoteConfigService* config, WarnMakers warn);

    enum class Outcome { New, Same };
    /// Throws when something is missing; the active data then stays.
    eng::Task<Outcome> DownloadAndActivate();

    const DataLayers& ActiveLayers() const { return m_Active; }
    SettingsLoadPatcher::Payloads GetActivePayloads() const;

private:
    eng::Task<DataLayers> ResolveLayers(eng::CancelToken token);
    eng::Task<DataLayers> GetBase(eng::CancelToken token);
    eng::Task<DataLayers> GetOverlays(eng::CancelToken token);
    eng::Task<DataLayer> GetLayer(LayerId id, eng::CancelToken token);
    eng::Task<> DownloadObjects(std::vector<DataNode> nodes, eng::CancelToken token);
    eng::Task<> DownloadObject(DataNode node, eng::CancelToken token);
    template <class T>
    eng::Task<T> RetryOnTransient(std::function<eng::Task<T>()> operation, eng::CancelToken token);
    std::vector<std::string> GetTouchedPaths(const DataNode& node) const;

    std::string m_AppVersion;
    WarnMakers m_Warn;
    FirebaseCloudService m_Cloud;
    DataCache m_Cache;
    IRemoteConfigService* m_Config;
    DataLayers m_Active;
};

} // namespace Corvane
