#pragma once

#include "cloud/database/FirebaseRestClient.h"
#include "cloud/live/VersionedData.h"

namespace Corvane {

/// What a changelist says of itself.
struct ChangelistNote {
    enum class Kind { Base, Overlay };
    Kind Of = Kind::Base;
    std::string Note{}, Revision{};
};

/// Live data in the cloud's database. Players only read; `tools/settings` writes.
///
///     meta/latest_cl                          the last number handed out
///     meta/versions/{v}/released_cl           what players of that version get; latest_base_cl: the newest
///     cl/{cl}                                 what it is, and who made it when and for which version
///     toc/{cl}                                { "Settings~Items": { "hash": "..." } }
///     objects/{id}/{hash}                     the payload, packed with gzip, as Base64
///     experiments/active                      see ParseExperiments
class FirebaseCloudService {
public:
    static constexpr const char* RootPath = "vd/v1";

    /// `config.AppVersion`: the version whose data is meant.
    explicit FirebaseCloudService(const CloudEnvironmentConfig& config);

    eng::Task<int> GetReleasedChangelist(eng::CancelToken token = {}) const; // 0: none
    eng::Task<std::vector<DataNode>> GetToc(int changelist, eng::CancelToken token = {}) const;
    eng::Task<std::string> GetObjectData(DataNode node, eng::CancelToken token = {}) const;
    eng::Task<std::vector<ExperimentInfo>> GetExperiments(eng::CancelToken token = {}) const;

    eng::Task<> PutObjectData(DataNode node, std::string payload) const;
    eng::Task<int> PutToc(std::vector<DataNode> nodes, ChangelistNote note) const; // the new number
    /// 0: the game's own settings. Throws for what was made for an experiment or another version.
    eng::Task<> Release(int changelist) const;

private:
    std::string VersionPath(std::string_view name) const;

    FirebaseRestClient m_Client;
    std::string m_RawAppVersion, m_AppVersion, m_Author;
};

} // namespace Corvane
