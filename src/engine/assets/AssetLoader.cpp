#include "engine/assets/AssetLoader.h"

#include "engine/assets/Assets.h"

#include <fstream>

namespace eng {

namespace {

template <class Bytes> Bytes readFile(const std::string& path)
{
    std::ifstream file(Assets::current().folder() / path, std::ios::binary | std::ios::ate);
    Bytes bytes;
    bytes.resize(file ? static_cast<size_t>(file.tellg()) : 0);
    file.seekg(0);
    if (!file.read(reinterpret_cast<char*>(bytes.data()), static_cast<std::streamsize>(bytes.size())))
        throw Error(ErrorKind::InputOutput, "can't read " + path);
    return bytes;
}

} // namespace

std::vector<AssetKind>& AssetKind::all()
{
    static std::vector<AssetKind> kinds;
    return kinds;
}

std::string AssetFile::text() const
{
    return readFile<std::string>(m_path);
}

std::vector<uint8_t> AssetFile::bytes() const
{
    return readFile<std::vector<uint8_t>>(m_path);
}

void AssetFile::need(const AssetAddressValue& type, void* reference)
{
    if (!type.get(reference).empty())
        m_needs.push_back({&type, reference});
}

} // namespace eng
