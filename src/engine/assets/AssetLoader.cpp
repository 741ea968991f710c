/*
 * Lists the kinds of asset and hands a loader its file's content.
 */
#include "engine/assets/AssetLoader.h"

#include "engine/data/Files.h"

namespace eng {

std::vector<AssetKind>& AssetKind::all()
{
    // Made at the first call, so static loaders in other source files can register whatever their
    // order.
    static std::vector<AssetKind> kinds;
    return kinds;
}

std::string AssetFile::text() const
{
    return assetFiles().readText(m_path);
}

Bytes AssetFile::bytes() const
{
    return assetFiles().readBytes(m_path);
}

void AssetFile::need(const AssetAddressValue& type, void* reference)
{
    if (!type.get(reference).empty())
        m_needs.push_back({&type, reference});
}

} // namespace eng
