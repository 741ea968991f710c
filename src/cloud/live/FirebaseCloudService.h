#pragma once

#include "cloud/database/FirebaseRestClient.h"
#include "cloud/live/VersionedData.h"
#include "engine/data/DateTime.h"

namespace Corvane {

/// What a changelist says of itself.
struct ChangelistNote {
    enum class Kind { Base, Overlay };
    Kind Of = Kind::Base;
    std::string Note{};
    std::string Revision{}; // that it was made from
    bool HasLocalChanges = false; // since that revision
};

/// For one version of the game; 0: none.
struct ChangelistStatus {
    int Released = 0, Latest = 0;
};

/// When everybody got a changelist.
struct ReleaseRecord {
    eng::DateTime At; // UTC
    int Changelist = 0; // 0: the game's own settings
    std::string By{};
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

    eng::Task<ChangelistStatus> GetChangelistStatus() const;
    eng::Task<std::vector<ReleaseRecord>> GetReleases() const; // the first one first
    /// Throws for a changelist that isn't there, of another kind or for another version of the game.
    eng::Task<ChangelistNote> GetNote(int changelist, ChangelistNote::Kind kind) const;

    eng::Task<> PutObjectData(DataNode node, std::string payload) const;
    eng::Task<int> PutToc(std::vector<DataNode> nodes, ChangelistNote note) const; // the new number
    /// 0: the game's own settings. Throws for what was made for an experiment or another version.
    eng::Task<> Release(int changelist) const;
    /// For players of this version. Each variant names a changelist of its own; without variants it ends.
    eng::Task<> SetExperiment(
        std::string key, std::vector<std::pair<std::string, int>> variants, int priority) const;

private:
    std::string VersionPath(std::string_view name) const;

    FirebaseRestClient m_Client;
    std::string m_RawAppVersion, m_AppVersion, m_Author;
};

} // namespace Corvane
