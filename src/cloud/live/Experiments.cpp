#include "cloud/live/VersionedData.h"

#include "engine/data/Json.h"

#include <algorithm>
#include <charconv>

namespace Corvane {

namespace {

std::string TextOf(const eng::Json& json, std::string_view name)
{
    const eng::Json& value = json[name];
    return value.isText() ? value.asText() : "";
}

/// The number between two dots; 0 for what is none.
int TakeNumber(std::string_view& version)
{
    const size_t end = std::min(version.find('.'), version.size());
    int number = 0;
    const auto [after, error] = std::from_chars(version.data(), version.data() + end, number);
    const bool isNumber = error == std::errc() && after == version.data() + end;
    version.remove_prefix(std::min(end + 1, version.size()));
    return isNumber ? number : 0;
}

} // namespace

int ExperimentInfo::ChangelistOf(std::string_view variant) const
{
    for (const auto& [name, changelist] : VariantChangelists)
        if (name == variant)
            return changelist;
    return 0;
}

std::vector<ExperimentInfo> ParseExperiments(std::string_view text)
{
    std::vector<ExperimentInfo> experiments;
    const eng::Json json = text.empty() ? eng::Json() : eng::Json::parse(text, "the experiments");
    if (json.isNull())
        return experiments;
    for (const auto& [key, value] : json.members()) {
        if (!value.isObject())
            continue;
        ExperimentInfo& info = experiments.emplace_back();
        info.Key = key;
        info.Disabled = !value["disabled"].isNull() && value["disabled"].asBool();
        info.Priority = value["priority"].isNull() ? 0 : static_cast<int>(value["priority"].asInteger());
        info.MinAppVersion = TextOf(value, "min_app_version");
        info.MaxAppVersion = TextOf(value, "max_app_version");
        if (const eng::Json& variants = value["variants"]; variants.isObject())
            for (const auto& [name, variant] : variants.members()) {
                const eng::Json* changelist = variant.isObject() ? variant.find("cl") : nullptr;
                info.VariantChangelists.emplace_back(
                    name, changelist ? static_cast<int>(changelist->asInteger()) : 0);
            }
    }
    return experiments;
}

int CompareAppVersions(std::string_view a, std::string_view b, bool prefix)
{
    while (!b.empty() || (!a.empty() && !prefix)) {
        const int left = TakeNumber(a), right = TakeNumber(b);
        if (left != right)
            return left < right ? -1 : 1;
    }
    return 0;
}

bool IsAppVersionInRange(std::string_view version, std::string_view min, std::string_view max)
{
    return (min.empty() || CompareAppVersions(version, min) >= 0)
        && (max.empty() || CompareAppVersions(version, max, true) <= 0);
}

} // namespace Corvane
