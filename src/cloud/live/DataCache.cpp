#include "cloud/live/DataCache.h"

#include "engine/base/Error.h"
#include "engine/data/Crypto.h"
#include "engine/data/Json.h"
#include "engine/data/Text.h"

namespace Corvane {

namespace {

constexpr int FormatVersion = 2;
constexpr const char* LayersName = "VDM_ActiveTOC.json";

std::string NameOf(const std::string& hash)
{
    return "CachedData/" + hash;
}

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
    if (!IsHash(hash))
        return {};
    try {
        std::optional<std::string> payload = m_Storage->Read(NameOf(hash));
        return payload && HashOf(*payload) == hash ? std::move(payload) : std::nullopt;
    } catch (const eng::Error& error) { // it is fetched anew
        m_Warn(error.what());
        return {};
    }
}

eng::Task<> DataCache::Store(std::string hash, std::string payload) const
{
    return m_Storage->Write(NameOf(hash), std::move(payload));
}

DataLayers DataCache::LoadLayers() const
{
    DataLayers layers;
    try {
        const std::optional<std::string> text = m_Storage->Read(LayersName);
        if (!text)
            return layers;
        const eng::Json json = eng::Json::parse(*text, LayersName);
        if (json["FormatVersion"].asInteger() != FormatVersion || json["AppVersion"].asText() != m_AppVersion)
            return layers;
        for (const eng::Json& entry : json["Layers"].items())
            layers.push_back(ToLayer(entry));
    } catch (const eng::Error& error) {
        m_Warn("Active TOC could not be read, ignoring it: " + std::string(error.what()));
        return {};
    }
    for (DataLayer& layer : layers)
        layer.IsWhole
            = std::erase_if(layer.Nodes, [this](const DataNode& node) { return !Load(node.Hash); }) == 0;
    std::erase_if(layers, [](const DataLayer& layer) { return !layer.IsWhole && !layer.Id.IsBase(); });
    return layers;
}

eng::Task<> DataCache::Activate(DataLayers layers) const
{
    std::set<std::string> used{LayersName};
    for (const DataLayer& layer : layers)
        for (const DataNode& node : layer.Nodes)
            used.insert(NameOf(node.Hash));
    co_await m_Storage->Write(LayersName, ToJson(layers, m_AppVersion).toText());
    m_Storage->KeepOnly(used);
}

} // namespace Corvane
