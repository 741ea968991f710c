#include "cloud/live/FirebaseCloudService.h"

#include "engine/data/Clock.h"
#include "engine/data/Gzip.h"
#include "engine/data/Json.h"
#include "engine/data/Text.h"
#include "engine/tasks/Join.h"

#include <algorithm>

namespace Corvane {

namespace {

/// 0 for any other value. Throws for what is no JSON: not the cloud has answered.
int ParseChangelistNumber(std::string_view text)
{
    const eng::Json value = eng::Json::parse(text, "a changelist's number");
    return value.kind() == eng::Json::Kind::Integer ? static_cast<int>(value.asInteger()) : 0;
}

int64_t UnixMilliseconds()
{
    return eng::now().unixSeconds() * 1000;
}

std::string PathOf(const DataNode& node)
{
    return "objects/" + FirebaseRestClient::EscapeKey(node.FullId) + "/" + node.Hash;
}

} // namespace

FirebaseCloudService::FirebaseCloudService(const CloudEnvironmentConfig& config)
    : m_Client(config)
    , m_RawAppVersion(config.AppVersion)
    , m_AppVersion(config.AppVersion)
    , m_Author(config.Author)
{
    std::ranges::replace(m_AppVersion, '.', '_'); // keys can't hold dots
}

std::string FirebaseCloudService::VersionPath(std::string_view name) const
{
    return "meta/versions/" + m_AppVersion + "/" + std::string(name);
}

// Nothing here keeps `this` over a wait: the client is copied into the tasks.

eng::Task<int> FirebaseCloudService::GetReleasedChangelist(eng::CancelToken token) const
{
    return [](eng::Task<std::string> text) -> eng::Task<int> {
        co_return ParseChangelistNumber(co_await std::move(text));
    }(m_Client.GetStringAsync(VersionPath("released_cl"), {}, std::move(token)));
}

eng::Task<std::vector<DataNode>> FirebaseCloudService::GetToc(int changelist, eng::CancelToken token) const
{
    return [](eng::Task<std::string> text) -> eng::Task<std::vector<DataNode>> {
        std::vector<DataNode> nodes;
        const eng::Json toc = eng::Json::parse(co_await std::move(text), "a table of contents");
        if (!toc.isNull())
            for (const auto& [id, entry] : toc.members())
                nodes.push_back({FirebaseRestClient::UnescapeKey(id), entry["hash"].asText()});
        co_return nodes;
    }(m_Client.GetStringAsync("toc/" + std::to_string(changelist), {}, std::move(token)));
}

eng::Task<std::string> FirebaseCloudService::GetObjectData(DataNode node, eng::CancelToken token) const
{
    return [](eng::Task<std::string> text) -> eng::Task<std::string> {
        const eng::Json packed = eng::Json::parse(co_await std::move(text), "a payload");
        co_return std::string(eng::textOf(eng::gunzip(eng::fromBase64(packed.asText()))));
    }(m_Client.GetStringAsync(PathOf(node), {}, std::move(token)));
}

eng::Task<std::vector<ExperimentInfo>> FirebaseCloudService::GetExperiments(eng::CancelToken token) const
{
    return [](eng::Task<std::string> text) -> eng::Task<std::vector<ExperimentInfo>> {
        co_return ParseExperiments(co_await std::move(text));
    }(m_Client.GetStringAsync("experiments/active", {}, std::move(token)));
}

eng::Task<ChangelistStatus> FirebaseCloudService::GetChangelistStatus() const
{
    std::vector<eng::Task<std::string>> numbers{m_Client.GetStringAsync(VersionPath("released_cl")),
        m_Client.GetStringAsync(VersionPath("latest_base_cl"))};
    const std::vector<std::string> texts = co_await eng::all(std::move(numbers));
    co_return ChangelistStatus{ParseChangelistNumber(texts[0]), ParseChangelistNumber(texts[1])};
}

eng::Task<std::vector<ReleaseRecord>> FirebaseCloudService::GetReleases() const
{
    const eng::Json history
        = eng::Json::parse(co_await m_Client.GetStringAsync(VersionPath("history")), "the releases");
    std::vector<ReleaseRecord> releases;
    if (!history.isNull())
        for (const auto& [milliseconds, record] : history.members())
            releases.push_back({eng::DateTime::ofUnixSeconds(std::stoll(milliseconds) / 1000),
                static_cast<int>(record["cl"].asInteger()), record["by"].asText()});
    std::ranges::sort(releases, {}, &ReleaseRecord::At);
    co_return releases;
}

eng::Task<ChangelistNote> FirebaseCloudService::GetNote(int changelist, ChangelistNote::Kind kind) const
{
    const std::string number = std::to_string(changelist), version = m_RawAppVersion;
    const eng::Json summary
        = eng::Json::parse(co_await m_Client.GetStringAsync("cl/" + number), "a changelist");
    const bool isBase = kind == ChangelistNote::Kind::Base;
    const std::string mistake = summary.isNull() ? " doesn't exist."
        : summary["kind"].asText() != (isBase ? "base" : "overlay")
        ? isBase ? " is for an experiment: its registry names it." : " is for everybody."
        : summary["app_version"].asText() != version
        ? " was made for version " + summary["app_version"].asText() + "."
        : "";
    if (!mistake.empty())
        throw eng::Error(eng::ErrorKind::Argument, "Changelist " + number + mistake);
    const auto text = [&](std::string_view name) {
        const eng::Json* value = summary.find(name);
        return value ? value->asText() : "";
    };
    co_return ChangelistNote{kind, text("note"), text("revision"), summary.find("local_changes") != nullptr};
}

eng::Task<> FirebaseCloudService::PutObjectData(DataNode node, std::string payload) const
{
    const eng::Json packed(eng::toBase64(eng::gzip(eng::bytesOf(payload))));
    return m_Client.PutStringAsync(PathOf(node), packed.toText());
}

eng::Task<int> FirebaseCloudService::PutToc(std::vector<DataNode> nodes, ChangelistNote note) const
{
    const FirebaseRestClient client = m_Client;
    const std::string versions = VersionPath(""), version = m_RawAppVersion, author = m_Author;
    const bool isBase = note.Of == ChangelistNote::Kind::Base;
    const int changelist
        = static_cast<int>(co_await UpdateNumber(client, "meta/latest_cl", [](int64_t n) { return n + 1; }));
    const std::string number = std::to_string(changelist);
    const int64_t at = UnixMilliseconds();

    eng::Json toc = eng::Json::object();
    for (const DataNode& node : nodes)
        toc[FirebaseRestClient::EscapeKey(node.FullId)] = eng::Json::object({{"hash", node.Hash}});
    eng::Json summary = eng::Json::object(
        {{"kind", isBase ? "base" : "overlay"}, {"at", at}, {"by", author}, {"app_version", version}});
    if (!note.Note.empty())
        summary["note"] = note.Note;
    if (!note.Revision.empty())
        summary["revision"] = note.Revision;
    if (note.HasLocalChanges)
        summary["local_changes"] = true;
    eng::Json update = eng::Json::object({{"toc/" + number, toc}, {"cl/" + number, summary}});
    if (isBase)
        update[versions + "bases/" + number] = at;
    co_await client.PatchStringAsync("", update.toText());
    if (isBase)
        co_await UpdateNumber(client, versions + "latest_base_cl",
            [changelist](int64_t n) { return std::max<int64_t>(n, changelist); });
    co_return changelist;
}

eng::Task<> FirebaseCloudService::Release(int changelist) const
{
    const FirebaseRestClient client = m_Client;
    const eng::Json change = eng::Json::object({{VersionPath("released_cl"), changelist},
        {VersionPath("history/") + std::to_string(UnixMilliseconds()),
            eng::Json::object({{"cl", changelist}, {"by", m_Author}})}});
    if (changelist != 0)
        co_await GetNote(changelist, ChangelistNote::Kind::Base);
    co_await client.PatchStringAsync("", change.toText());
}

eng::Task<> FirebaseCloudService::SetExperiment(
    std::string key, std::vector<std::pair<std::string, int>> variants, int priority) const
{
    const FirebaseCloudService cloud = *this;
    const std::string path = "experiments/active/" + key;
    eng::Json experiment = eng::Json::object({{"priority", priority}, {"min_app_version", m_RawAppVersion},
        {"max_app_version", m_RawAppVersion}, {"variants", eng::Json::object()}});
    for (const auto& [variant, changelist] : variants) {
        experiment["variants"][variant] = eng::Json::object({{"cl", changelist}});
        co_await cloud.GetNote(changelist, ChangelistNote::Kind::Overlay);
    }
    if (variants.empty())
        co_await cloud.m_Client.DeleteAsync(path);
    else
        co_await cloud.m_Client.PutStringAsync(path, experiment.toText());
}

} // namespace Corvane
