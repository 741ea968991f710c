#include "cloud/live/DataCache.h"

#include "engine/base/Log.h"
#include "engine/data/Crypto.h"
#include "engine/data/Files.h"
#include "engine/data/Json.h"
#include "engine/data/Text.h"

#include <algorithm>
#include <set>

namespace Corvane {

namespace {

constexpr int FormatVersion = 2;

eng::Json ToJson(const DataLayers& layers, const std::string& appVersion)
{
    eng::Json list = eng::Json::list();
    for (const DataLayer& layer : layers) {
        eng::Json nodes = eng::Json::object();
        for (const DataNode& node : layer.Nodes)
            nodes[node.FullId] = node.Hash;
        const auto orNull
            = [](const std::string& text) { return text.empty() ? eng::Json() : eng::Json(text); };
        list.add(eng::Json::object(
            {{"Experiment", orNull(layer.Id.Experiment)}, {"Variant", orNull(layer.Id.Variant)},
                {"Changelist", layer.Id.Changelist}, {"Nodes", std::move(nodes)}}));
    }
    return eng::Json::object(
        {{"FormatVersion", FormatVersion}, {"AppVersion", appVersion}, {"Layers", std::move(list)}});
}

DataLayer ToLayer(const eng::Json& json)
{
    const auto text
        = [&](std::string_view name) { return json[name].isNull() ? std::string() : json[name].asText(); };
    DataLayer layer{
        {text("Experiment"), text("Variant"), static_cast<int>(json["Changelist"].asInteger())}, {}};
    if (layer.Id.Experiment.empty() != layer.Id.Variant.empty())
        throw eng::Error(eng::ErrorKind::InvalidData, "a layer names half an experiment");
    for (const auto& [fullId, hash] : json["Nodes"].members())
        layer.Nodes.push_back({fullId, hash.asText()});
    return layer;
}

} // namespace

bool DataCache::IsHash(std::string_view text)
{
    return text.size() == 40 && text.find_first_not_of("0123456789abcdef") == text.npos;
}

std::string DataCache::HashOf(std::string_view payload)
{
    return eng::toHex(eng::sha1(eng::bytesOf(payload)));
}

std::optional<std::string> DataCache::Load(const std::string& hash) const
{
    if (!IsHash(hash) || !eng::dataFiles().exists(FileOf(hash)))
        return {};
    try {
        std::string payload(eng::textOf(eng::dataFiles().readBytes(FileOf(hash))));
        return HashOf(payload) == hash ? std::optional(std::move(payload)) : std::nullopt;
    } catch (const eng::Error& error) { // it is fetched anew
        eng::logWarning("[VD] " + std::string(error.what()));
        return {};
    }
}

void DataCache::Store(const std::string& hash, std::string_view payload) const
{
    eng::dataFiles().makeFolder(m_Folder + "/CachedData");
    eng::dataFiles().write(FileOf(hash), payload);
}

DataLayers DataCache::LoadLayers() const
{
    DataLayers layers;
    if (!eng::dataFiles().exists(LayersFile()))
        return layers;
    try {
        const eng::Json json = eng::Json::parse(eng::dataFiles().readText(LayersFile()), LayersFile());
        if (json["FormatVersion"].asInteger() != FormatVersion || json["AppVersion"].asText() != m_AppVersion)
            return layers;
        for (const eng::Json& entry : json["Layers"].items())
            layers.push_back(ToLayer(entry));
    } catch (const eng::Error& error) {
        eng::logWarning("[VD][TOC] Active TOC could not be read, ignoring it: " + std::string(error.what()));
        return {};
    }
    std::erase_if(layers, [this](const DataLayer& layer) {
        return std::ranges::any_of(layer.Nodes, [this](const DataNode& node) { return !Load(node.Hash); });
    });
    return layers;
}

void DataCache::Activate(const DataLayers& layers) const
{
    std::set<std::string> used;
    for (const DataLayer& layer : layers)
        for (const DataNode& node : layer.Nodes)
            used.insert(node.Hash);
    eng::dataFiles().makeFolder(m_Folder);
    eng::dataFiles().write(LayersFile(), ToJson(layers, m_AppVersion).toText());
    for (const std::string& file : eng::dataFiles().list(FileOf("*")))
        if (!used.contains(file.substr(file.rfind('/') + 1)))
            eng::dataFiles().remove(file);
}

} // namespace Corvane
