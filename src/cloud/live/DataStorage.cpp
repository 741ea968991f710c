#include "cloud/live/DataStorage.h"

#include "engine/base/Error.h"
#include "engine/base/Log.h"
#include "engine/data/Crypto.h"
#include "engine/data/Files.h"

#include <algorithm>

namespace Corvane {

std::optional<std::string> MemoryStorage::Read(const std::string& name) const
{
    const auto found = m_Texts.find(name);
    return found == m_Texts.end() ? std::nullopt : std::optional(found->second);
}

eng::Task<> MemoryStorage::Write(std::string name, std::string text)
{
    m_Texts.insert_or_assign(std::move(name), std::move(text));
    return eng::finished();
}

void MemoryStorage::KeepOnly(const std::set<std::string>& names)
{
    std::erase_if(m_Texts, [&](const auto& entry) { return !names.contains(entry.first); });
}

std::optional<std::string> FileStorage::Read(const std::string& name) const
{
    if (std::optional<std::string> text = m_Unwritten.Read(name))
        return text;
    const std::string file = m_Folder + "/" + name;
    if (!eng::dataFiles().exists(file))
        return {};
    return std::string(eng::textOf(eng::dataFiles().readBytes(file)));
}

eng::Task<> FileStorage::Write(std::string name, std::string text)
{
    const std::string file = m_Folder + "/" + name;
    try {
        if (m_Unwritten.IsEmpty()) { // else the next start would have a part of what belongs together
            eng::dataFiles().makeFolder(file.substr(0, file.rfind('/')));
            co_await eng::dataFiles().writeLater(file, text);
            co_return;
        }
    } catch (const eng::Error& error) {
        if (error.kind() != eng::ErrorKind::InputOutput)
            throw;
        eng::logWarning(std::string(error.what()) + ": it counts until the game ends");
    }
    co_await m_Unwritten.Write(std::move(name), std::move(text));
}

void FileStorage::KeepOnly(const std::set<std::string>& names)
{
    m_Unwritten.KeepOnly(names);
    if (!m_Unwritten.IsEmpty()) // the next start needs what the disk had before
        return;
    for (const std::string& file : eng::dataFiles().list(m_Folder + "/**/*"))
        if (!names.contains(file.substr(m_Folder.size() + 1)))
            eng::dataFiles().remove(file);
}

CryptoStorage::CryptoStorage(
    std::unique_ptr<IDataStorage> storage, std::string salt, std::string key, std::string vector)
    : m_Storage(std::move(storage))
    , m_Salt(std::move(salt))
    , m_Key(std::move(key))
    , m_Vector(std::move(vector))
{
}

/// Folder by folder: 16 digits for each part.
std::string CryptoStorage::Hide(std::string_view name) const
{
    std::string hidden;
    for (size_t start = 0; start <= name.size();) {
        const size_t end = std::min(name.find('/', start), name.size());
        const auto hash = eng::sha1(eng::bytesOf(std::string(name.substr(start, end - start)) + m_Salt));
        hidden += start == 0 ? "" : "/";
        for (size_t i = 0; i < 8; ++i)
            for (const int byte = hash[i] ^ hash[i + 8]; const int digit : {byte >> 4, byte & 15})
                hidden += "0123456789ABCDEF"[digit];
        start = end + 1;
    }
    return hidden;
}

std::optional<std::string> CryptoStorage::Read(const std::string& name) const
{
    const std::optional<std::string> text = m_Storage->Read(Hide(name));
    if (!text)
        return {};
    return std::string(
        eng::textOf(eng::decryptDes(eng::bytesOf(*text), eng::bytesOf(m_Key), eng::bytesOf(m_Vector))));
}

eng::Task<> CryptoStorage::Write(std::string name, std::string text)
{
    const eng::Bytes hidden
        = eng::encryptDes(eng::bytesOf(text), eng::bytesOf(m_Key), eng::bytesOf(m_Vector));
    return m_Storage->Write(Hide(name), std::string(eng::textOf(hidden)));
}

void CryptoStorage::KeepOnly(const std::set<std::string>& names)
{
    std::set<std::string> hidden;
    for (const std::string& name : names)
        hidden.insert(Hide(name));
    m_Storage->KeepOnly(hidden);
}

} // namespace Corvane
