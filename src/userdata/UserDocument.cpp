#include "userdata/UserDocument.h"

#include "userdata/SavedSlots.h"

#include <algorithm>
#include <map>

namespace Corvane {

namespace {

using Versions = std::vector<const eng::Type*>;

/// The classes of all modules that this build has, by key and version.
const std::map<std::string, Versions, std::less<>>& ModuleClasses()
{
    static const auto classes = [] {
        std::map<std::string, Versions, std::less<>> found;
        for (const eng::Type* type : eng::Type::heirsOf(eng::typeOf<DataModule>())) {
            const SavedSlot slot = eng::make<DataModule>(type->name)->Slot();
            Versions& versions = found[std::string(slot.Key)];
            versions.resize(std::max(versions.size(), static_cast<size_t>(slot.Version)));
            versions[static_cast<size_t>(slot.Version - 1)] = type;
        }
        return found;
    }();
    return classes;
}

int PositionOf(std::string_view key)
{
    for (const SlotPlace& slot : SavedSlots())
        if (slot.Key == key)
            return slot.Position;
    return INT32_MAX;
}

bool IsClock(std::string_view key)
{
    return std::ranges::any_of(
        SavedSlots(), [&](const SlotPlace& slot) { return slot.Key == key && slot.IsClock; });
}

} // namespace

UserDocument::UserDocument()
{
    auto classes = ModuleClasses();
    for (const SlotPlace& slot : SavedSlots())
        if (const auto found = classes.find(slot.Key); found != classes.end()) {
            m_Loaders.push_back(std::make_unique<DataModuleLoader>(found->first, found->second));
            classes.erase(found);
        }
    for (const auto& [key, versions] : classes)
        m_Loaders.push_back(std::make_unique<DataModuleLoader>(key, versions));
}

void UserDocument::Read(std::string_view json)
{
    const eng::Json document = eng::Json::parse(json, "the saved game");
    std::string history;
    for (const auto& [name, value] : document.members()) {
        const auto loader = std::find_if(m_Loaders.begin(), m_Loaders.end(),
            [&](const auto& candidate) { return candidate->IsSaved() && candidate->Key() == name; });
        if (loader != m_Loaders.end())
            (*loader)->Read(value);
        else if (name == "m_Ver")
            Version = static_cast<int>(value.asInteger());
        else if (name == "LAT")
            LastTime = value.asInteger();
        else if (name == "UT")
            UserType = value.asText();
        else if (name == "ANUID")
            AnalyticsUserId = value.asText();
        else if (name == "UID")
            UserId = value.asText();
        else if (name == "Player")
            PlayerMark = value.asText();
        else if (name == "Past")
            history = value.asText();
        else if (name == "Migration")
            LastMigration = static_cast<int>(value["V"].asInteger());
        else {
            std::erase_if(m_Foreign, [&](const eng::Json::Member& known) { return known.name == name; });
            m_Foreign.push_back({name, value});
        }
    }
    History = SaveHistory(history, Version);
}

std::string UserDocument::Write() const
{
    eng::Json document = eng::Json::object({
        {"m_Ver", Version},
        {"LAT", LastTime},
        {"UT", UserType},
        {"ANUID", AnalyticsUserId},
        {"UID", UserId},
        {"Migration", eng::Json::object({{"V", LastMigration}})},
    });
    const auto addForeign = [&](std::string_view key) {
        for (const auto& [name, value] : m_Foreign)
            if (name == key)
                document.members().push_back({name, value});
    };
    for (const SlotPlace& slot : SavedSlots()) {
        addForeign(slot.Key);
        for (const auto& loader : m_Loaders)
            if (loader->Key() == slot.Key && loader->IsSaved())
                document.members().push_back({loader->Key(), loader->Write()});
    }
    for (const auto& loader : m_Loaders)
        if (PositionOf(loader->Key()) == INT32_MAX)
            document.members().push_back({loader->Key(), loader->Write()});
    for (const auto& [name, value] : m_Foreign)
        if (PositionOf(name) == INT32_MAX)
            document.members().push_back({name, value});
    document["Past"] = History.Write();
    document["Player"] = PlayerMark;
    return document.toText();
}

std::vector<DataModuleLoader*> UserDocument::InLoadOrder()
{
    std::vector<DataModuleLoader*> ordered;
    for (const auto& loader : m_Loaders)
        ordered.push_back(loader.get());
    std::sort(ordered.begin(), ordered.end(), [](const auto* a, const auto* b) {
        return std::pair(PositionOf(a->Key()), a->Key()) < std::pair(PositionOf(b->Key()), b->Key());
    });
    return ordered;
}

void UserDocument::Load(IUserSave* userSave)
{
    m_Locator.UnregisterAll();
    for (DataModuleLoader* loader : InLoadOrder())
        m_Locator.Register(loader->Load(userSave));
}

bool UserDocument::Pack(bool force)
{
    bool changed = false;
    for (DataModuleLoader* loader : InLoadOrder())
        changed |= loader->Pack(force) && loader->IsSaved();
    return changed;
}

bool UserDocument::TakeNews()
{
    bool hasNews = false;
    for (const auto& loader : m_Loaders)
        hasNews |= loader->TakeNews() && loader->IsSaved() && !IsClock(loader->Key());
    return hasNews;
}

const DataModule* UserDocument::CheckOwner(std::string_view userId)
{
    const DataModule* foreign = nullptr;
    for (DataModuleLoader* loader : InLoadOrder())
        if (!loader->Live().CheckModule(userId) && !foreign)
            foreign = &loader->Live();
    return foreign;
}

} // namespace Corvane
