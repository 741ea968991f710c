#pragma once

#include "engine/data/DateTime.h"
#include "engine/data/Json.h"
#include "framework/DependencyLocator.h"
#include "userdata/DataModuleLoader.h"
#include "userdata/SaveHistory.h"

namespace Corvane {

/// The whole saved player: a few facts about the document, and one entry for each module.
class UserDocument {
public:
    UserDocument();

    /// Over what is there. Throws for a damaged text; the document may then be half read.
    void Read(std::string_view json);
    std::string Write() const;

    /// Makes all live modules and registers them. Throws for the first one that can't be read.
    void Load(IUserSave* userSave);
    /// Packs what changed, or everything; false when nothing had to be packed.
    bool Pack(bool force);
    bool TakeNews(); // whether something but clocks was packed anew since the last call
    /// The first module that belongs to another cloud user, or none. Modules without an owner take this one.
    const DataModule* CheckOwner(std::string_view userId);

    DependencyLocator& GetLocator() { return m_Locator; }
    const DependencyLocator& GetLocator() const { return m_Locator; }

    int Version = 0; // one up with each save in which the player had changed something
    SaveHistory History;
    int64_t LastTime = 0; // trusted UTC of the last save, in ticks
    std::string UserType = "Unknown"; // "Exclusive" for players who have paid
    std::string AnalyticsUserId;
    std::string UserId; // the cloud user of the last save made while signed in
    std::string PlayerMark; // of the platform's player who saved it last; empty for guests
    int LastMigration = -1; // position of the last one-time migration that was applied

private:
    std::vector<DataModuleLoader*> InLoadOrder();

    std::vector<std::unique_ptr<DataModuleLoader>> m_Loaders; // in the order of the file
    std::vector<eng::Json::Member> m_Foreign; // entries that this build doesn't know
    DependencyLocator m_Locator;
};

} // namespace Corvane
