#include "device/BuilderData.h"

#include "engine/base/Log.h"
#include "engine/data/DescribedJson.h"
#include "engine/data/Files.h"

namespace Corvane {

const BuilderData& BuilderData::GetInstance()
{
    static const BuilderData loaded = [] {
        constexpr std::string_view file = "BuilderData.json";
        BuilderData data;
        for (const eng::Folder& folder : {eng::assetFiles(), eng::Folder(HOUSE_BUILD_FOLDER)})
            eng::guard(nullptr, [&] {
                const eng::Json json = eng::Json::parseAuthored(folder.readText(file), file);
                eng::fromJson(json, data, {.source = file});
            });
        return data;
    }();
    return loaded;
}

std::string BuilderData::GetVersionText() const
{
    return std::to_string(m_Version.x) + "." + std::to_string(m_Version.y) + "."
        + std::to_string(m_Version.z);
}

std::string BuilderData::GetFullVersionText(std::string_view separator) const
{
    std::string text = std::to_string(m_Version.x);
    for (const int number : {m_Version.y, m_Version.z, m_Version.w})
        text += std::string(separator) + std::to_string(number);
    return m_Revision.empty() ? text : text + std::string(separator) + m_Revision;
}

std::string BuilderData::DescribeSource() const
{
    return GetVersionText() + " from " + (m_Revision.empty() ? "an unknown revision" : m_Revision)
        + (m_HasLocalChanges ? " with local changes" : "");
}

int BuilderData::GetVersionCode() const
{
    const int prefix = m_HasVersionCodePrefix ? m_VersionCodePrefix : 0;
    return prefix * 1'000'000 + m_Version.x * 100'000 + m_Version.y * 10'000 + m_Version.z * 1000
        + m_Version.w;
}

} // namespace Corvane
