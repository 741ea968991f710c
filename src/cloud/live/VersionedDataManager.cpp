/*
 * Brings the live data on this device up to date and hands out the payloads of the active layers.
 * A download first finds out which layers this player should have, then fetches the payloads that
 * the cache lacks, leaves out overlays in conflict, and activates the rest as one set. Any failure
 * before that last step leaves the active set as it was. Payloads are stored one by one under
 * their hash, so a later try can build on a broken one.
 */
#include "cloud/live/VersionedDataManager.h"

#include "cloud/config/IRemoteConfigService.h"
#include "cloud/live/OverlayConflicts.h"
#include "cloud/live/OverlayResolver.h"
#include "core/Retry.h"
#include "engine/tasks/Join.h"

#include <algorithm>

namespace Corvane {

namespace {

constexpr double DownloadTimeout = 60; // real seconds for everything
constexpr size_t DownloadConcurrency = 6;
constexpr int TransientRetryCount = 5;

/// A server that is down isn't kept down by all players at once.
const RetryStrategy& Patience()
{
    constexpr int First = 2000, Longest = 32'000; // milliseconds
    static const RetryStrategy strategy
        = RetryStrategy::Exponential(TransientRetryCount, First, Longest, 2, 0.25f);
    return strategy;
}

/// Cancels all that hangs on it when the time is over, and when it goes.
class TimeLimit {
public:
    explicit TimeLimit(double seconds) { eng::detach(CancelAfter(seconds, m_End)); }
    TimeLimit(const TimeLimit&) = delete;
    ~TimeLimit() { m_End.cancel(); }
    eng::CancelToken Token() const { return m_End.token(); }

private:
    // Static, with its own copy of the source: it is detached and may still run when the TimeLimit
    // is gone. The destructor's cancel also ends this delay, so it doesn't sit out the full time.
    static eng::Task<> CancelAfter(double seconds, eng::CancelSource end)
    {
        co_await eng::delay(seconds, eng::Clock::Real, end.token());
        end.cancel();
    }
    eng::CancelSource m_End;
};

bool AreSame(const DataLayers& a, const DataLayers& b)
{
    // A changelist is known by its number, so nodes aren't compared. Wholeness counts: base@12
    // with objects missing differs from a whole base@12, which gets the missing ones downloaded
    // again.
    return std::ranges::equal(a, b, [](const DataLayer& left, const DataLayer& right) {
        return left.Id == right.Id && left.IsWhole == right.IsWhole;
    });
}

} // namespace

// Members are initialised in the order of their declaration, and that order matters here: m_Cache
// uses m_AppVersion and m_Warn, and m_Active is read from m_Cache. The layers of an earlier run
// are thus active before any download.
VersionedDataManager::VersionedDataManager(CloudEnvironmentConfig cloud,
    std::unique_ptr<IDataStorage> storage, IRemoteConfigService* config, WarnMakers warn)
    : m_AppVersion(cloud.AppVersion)
    , m_Warn(std::move(warn))
    , m_Cloud(cloud)
    , m_Cache(std::move(storage), m_AppVersion, m_Warn)
    , m_Config(config)
    , m_Active(m_Cache.LoadLayers())
{
}

/// Only failures that may pass are worth another try.
template <class T>
eng::Task<T> VersionedDataManager::RetryOnTransient(
    std::function<eng::Task<T>()> operation, eng::CancelToken token)
{
    for (int attempt = 1;; ++attempt) {
        try {
            co_return co_await operation();
        } catch (const VersionedDataTransientException& error) {
            // When the tries are used up, the error keeps its type, by which DownloadObjects tells
            // a failing server from a damaged object.
            if (!Patience().ShouldRetry(attempt))
                throw;
            m_Warn("Transient failure, retry " + std::to_string(attempt) + "/"
                + std::to_string(TransientRetryCount) + ": " + error.what());
        }
        // Stands outside the handler because C++ allows no co_await inside a catch block.
        co_await eng::delay(Patience().GetDelay(attempt) / 1000.0, eng::Clock::Real, token);
    }
}

eng::Task<VersionedDataManager::Outcome> VersionedDataManager::DownloadAndActivate()
{
    const TimeLimit limit(DownloadTimeout);
    DataLayers layers = co_await ResolveLayers(limit.Token());
    // Saves all further work in the usual case that nothing is new.
    if (AreSame(layers, m_Active))
        co_return Outcome::Same;
    std::vector<DataNode> missing;
    // An object that two layers share with the same hash is fetched once.
    for (const DataLayer& layer : layers)
        for (const DataNode& node : layer.Nodes)
            if (std::ranges::find(missing, node) == missing.end() && !m_Cache.Load(node.Hash))
                missing.push_back(node);
    co_await DownloadObjects(missing, limit.Token());

    std::vector<std::string> skipped;
    // Has to follow the download, since the paths are read from the cached payloads.
    layers
        = WithoutConflicts(layers, [this](const DataNode& node) { return GetTouchedPaths(node); }, skipped);
    for (const std::string& overlay : skipped)
        m_Warn(overlay);
    // Asked again because the active set was stored without its skipped overlays. If winter/a@9
    // conflicts with summer/b@7, the cloud names three layers and the device has two: the first
    // test sees a difference, this one doesn't.
    if (AreSame(layers, m_Active))
        co_return Outcome::Same;
    // The cache goes first: if it throws, m_Active still matches what was active before.
    co_await m_Cache.Activate(layers);
    m_Active = std::move(layers);
    co_return Outcome::New;
}

eng::Task<DataLayers> VersionedDataManager::ResolveLayers(eng::CancelToken token)
{
    std::vector<eng::Task<DataLayers>> parts{GetBase(token), GetOverlays(token)}; // side by side
    DataLayers layers;
    // The base is the first part, as DataLayers demands and as the search for conflicts expects.
    for (DataLayers& part : co_await eng::all(std::move(parts)))
        std::ranges::move(part, std::back_inserter(layers));
    co_return layers;
}

eng::Task<DataLayers> VersionedDataManager::GetBase(eng::CancelToken token)
{
    const int released = co_await RetryOnTransient<int>(
        [this, token] { return m_Cloud.GetReleasedChangelist(token); }, token);
    DataLayers base;
    // No release is a valid answer, not a failure: with an empty base, players return to the
    // game's own settings.
    if (released > 0)
        base.push_back(co_await GetLayer({.Changelist = released}, token));
    co_return base;
}

eng::Task<DataLayers> VersionedDataManager::GetOverlays(eng::CancelToken token)
{
    // Without a usable configuration the player counts as being in no experiment, and the base is
    // still brought up to date.
    if (!m_Config || !co_await m_Config->EnsureActivated(token))
        co_return DataLayers();
    const std::vector<Assignment> assignments = ReadAssignments(*m_Config);
    if (assignments.empty())
        co_return DataLayers();
    const auto experiments = co_await RetryOnTransient<std::vector<ExperimentInfo>>(
        [this, token] { return m_Cloud.GetExperiments(token); }, token);
    std::vector<eng::Task<DataLayer>> overlays;
    for (const LayerId& overlay : ResolveOverlays(assignments, experiments, m_AppVersion, m_Warn))
        overlays.push_back(GetLayer(overlay, token));
    co_return co_await eng::all(std::move(overlays));
}

eng::Task<DataLayer> VersionedDataManager::GetLayer(LayerId id, eng::CancelToken token)
{
    // A layer that is active and whole is taken over as it is, without asking the cloud for its
    // contents.
    const auto active = std::ranges::find(m_Active, id, &DataLayer::Id);
    if (active != m_Active.end() && active->IsWhole)
        co_return *active;
    if (id.IsControl())
        co_return DataLayer{id, {}};
    std::vector<DataNode> nodes = co_await RetryOnTransient<std::vector<DataNode>>(
        [this, changelist = id.Changelist, token] { return m_Cloud.GetToc(changelist, token); }, token);
    // An empty list is taken for a failure. Otherwise it would pass as a valid layer and silently
    // take away every change that the changelist should bring.
    if (nodes.empty())
        throw eng::Error(eng::ErrorKind::InvalidData,
            id.Key() + ": changelist " + std::to_string(id.Changelist) + " has no objects.");
    co_return DataLayer{id, std::move(nodes)};
}

/// A damaged one keeps none of the others: the next try needs only those that are missing. Without a net it
/// ends at once.
eng::Task<> VersionedDataManager::DownloadObjects(std::vector<DataNode> nodes, eng::CancelToken token)
{
    size_t next = 0, missing = 0;
    // A coroutine's parameters live in its own frame, while captures would hang on the lambda
    // object. The references are to variables of this method, which outlives the workers.
    const auto work = [](VersionedDataManager& manager, const std::vector<DataNode>& all, size_t& index,
                          size_t& failures, eng::CancelToken life) -> eng::Task<> {
        // Workers draw from one shared index: of 20 nodes six are under way at once, and whoever
        // is done takes the next. No await lies between the test and the increment, so workers
        // taking turns can't draw the same node.
        while (index < all.size()) {
            const DataNode node = all[index++];
            try {
                co_await manager.DownloadObject(node, life);
            } catch (const VersionedDataTransientException&) {
                throw;
            } catch (const eng::Error& error) {
                // Cancelling is no damage to an object: it has to end the worker instead of being
                // counted.
                if (error.kind() == eng::ErrorKind::Cancelled)
                    throw;
                manager.m_Warn(node.FullId + ": " + error.what());
                ++failures;
            }
        }
    };
    std::vector<eng::Task<>> workers;
    for (size_t i = 0; i < std::min(DownloadConcurrency, nodes.size()); ++i)
        workers.push_back(work(*this, nodes, next, missing, token));
    co_await eng::all(std::move(workers)); // until the last one has ended: they use our variables
    if (missing > 0)
        throw eng::Error(eng::ErrorKind::InvalidData,
            std::to_string(missing) + " of " + std::to_string(nodes.size()) + " objects are missing.");
}

eng::Task<> VersionedDataManager::DownloadObject(DataNode node, eng::CancelToken token)
{
    if (!DataCache::IsHash(node.Hash))
        throw eng::Error(eng::ErrorKind::InvalidData, "no hash");
    std::string payload = co_await RetryOnTransient<std::string>(
        [this, node, token] { return m_Cloud.GetObjectData(node, token); }, token);
    // Checked before storing, so that the cache gets no payload under a hash that isn't its own.
    // This error isn't transient, and the object isn't fetched again in this download.
    if (DataCache::HashOf(payload) != node.Hash)
        throw eng::Error(
            eng::ErrorKind::InvalidData, "downloaded data does not match hash " + node.Hash + ".");
    co_await m_Cache.Store(node.Hash, std::move(payload));
}

std::vector<std::string> VersionedDataManager::GetTouchedPaths(const DataNode& node) const
{
    try {
        return SettingsPayload::Parse(m_Cache.Load(node.Hash).value_or("")).GetTouchedPaths();
    } catch (const eng::Error&) {
        // The empty path overlaps all others, so an unreadable payload conflicts with any earlier
        // overlay on the same object.
        return {""}; // nobody knows: all of it
    }
}

SettingsLoadPatcher::Payloads VersionedDataManager::GetActivePayloads() const
{
    SettingsLoadPatcher::Payloads payloads;
    // Payloads for one object pile up in the order of the layers: if base and summer/b both change
    // it, the base's comes first. One that the cache can't give is passed over.
    for (const DataLayer& layer : m_Active)
        for (const DataNode& node : layer.Nodes)
            if (std::optional<std::string> payload = m_Cache.Load(node.Hash))
                payloads[node.FullId].push_back(std::move(*payload));
    return payloads;
}

} // namespace Corvane
