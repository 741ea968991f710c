#pragma once

#include "engine/tasks/Task.h"

#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>

namespace Corvane {

/// Texts by their names: "CachedData/1a2b". Each is there whole or not at all.
class IDataStorage {
public:
    virtual ~IDataStorage() = default;
    virtual std::optional<std::string> Read(const std::string& name) const = 0; // throws for a damaged one
    virtual eng::Task<> Write(std::string name, std::string text) = 0;
    virtual void KeepOnly(const std::set<std::string>& names) = 0;
};

/// For as long as it lives.
class MemoryStorage final : public IDataStorage {
public:
    std::optional<std::string> Read(const std::string& name) const override;
    eng::Task<> Write(std::string name, std::string text) override;
    void KeepOnly(const std::set<std::string>& names) override;
    bool IsEmpty() const { return m_Texts.empty(); }

private:
    std::map<std::string, std::string> m_Texts;
};

/// One of the player's folders. What the disk doesn't take is there until the game ends.
class FileStorage final : public IDataStorage {
public:
    explicit FileStorage(std::string folder)
        : m_Folder(std::move(folder))
    {
    }
    std::optional<std::string> Read(const std::string& name) const override;
    eng::Task<> Write(std::string name, std::string text) override;
    void KeepOnly(const std::set<std::string>& names) override;

private:
    std::string m_Folder;
    MemoryStorage m_Unwritten;
};

/// Nobody reads the texts or their names in the storage behind it.
class CryptoStorage final : public IDataStorage {
public:
    /// `key` and `vector` have 8 characters each. With others than before nothing is found again.
    CryptoStorage(
        std::unique_ptr<IDataStorage> storage, std::string salt, std::string key, std::string vector);
    std::optional<std::string> Read(const std::string& name) const override;
    eng::Task<> Write(std::string name, std::string text) override;
    void KeepOnly(const std::set<std::string>& names) override;

private:
    std::string Hide(std::string_view name) const;

    std::unique_ptr<IDataStorage> m_Storage;
    std::string m_Salt, m_Key, m_Vector;
};

} // namespace Corvane
