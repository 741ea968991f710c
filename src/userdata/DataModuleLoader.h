#pragma once

#include "engine/base/Error.h"
#include "engine/data/Json.h"
#include "userdata/DataModule.h"

#include <memory>
#include <utility>
#include <vector>

namespace Corvane {

/// A newer version of the game has saved it: this one can't read it, and must not replace it.
class NewerSaveError : public eng::Error {
public:
    using Error::Error;
};

/// One entry of the saved document: the packed text of a module, and the live module made from it.
class DataModuleLoader {
public:
    /// `versions`: the module's classes, that of version 1 first.
    DataModuleLoader(std::string key, std::vector<const eng::Type*> versions);

    const std::string& Key() const { return m_Key; }
    bool IsSaved() const
    {
        return !m_Key.starts_with('(');
    } // some modules last for one run of the program only

    void Read(const eng::Json& entry);
    eng::Json Write() const;

    /// Makes the live module and brings it to the newest version. Throws for a damaged text and for a version
    /// that this build doesn't know.
    DataModule& Load(IUserSave* userSave);
    /// Packs the module again if it changed, or always; false when the text stays as it was.
    bool Pack(bool force);
    /// Whether its text has changed since the last call, and not only by clocks.
    bool TakeNews() { return std::exchange(m_HasNews, false); }
    DataModule& Live() const { return *m_CurrentData; }

private:
    std::unique_ptr<DataModule> Make(int version) const;

    std::string m_Key;
    std::vector<const eng::Type*> m_Versions;
    int m_StoredVersion = 0; // 0: nothing was ever stored
    std::string m_Packed;
    eng::Json m_Foreign; // the same unpacked, if a newer build has put members into it that this one lacks
    bool m_HasNews = false;
    std::unique_ptr<DataModule> m_CurrentData;
};

} // namespace Corvane
