/*
 * Loads the children of a settings object depth first: a key of the list is read from its file,
 * and the child is stored, entered in the manager's index and initialized with everything below it
 * before the next key is read. OnStart goes down the tree in a later pass of its own, so a child
 * can look up settings there that were loaded after it.
 */
#include "settings/BaseSettingsCollection.h"

#include "core/FeatureFlag.h"
#include "engine/base/Log.h"
#include "settings/SettingsFiles.h"
#include "settings/SettingsManager.h"

namespace Corvane {

void BaseSettingsCollection::Initialize()
{
    m_Children.clear();
    OnInitialize();
    // Waits until the whole list is loaded. Nested collections have registered theirs by now,
    // within AddChild, so deeper settings reach the locator first.
    for (const auto& child : m_Children)
        if (dynamic_cast<const ILocatorSettings*>(child.get()))
            SettingsManager::Locator().Register(*child);
}

SettingObject& BaseSettingsCollection::AddChild(std::unique_ptr<SettingObject> child)
{
    // Stored before it is entered, so the index points to an object that the tree already owns.
    // When the list grows, only the pointers move.
    m_Children.push_back(std::move(child));
    SettingObject& added = *m_Children.back();
    SettingsManager::Enter(added);
    added.Initialize();
    return added;
}

std::unique_ptr<SettingObject> BaseSettingsCollection::LoadChild(
    const SettingKey& key, const eng::Type& type) const
{
    const uint32_t group = SettingsManager::Group();
    // With N "Shop" and G {2}, group 2 reads "Shop-2" and group 3 reads "Shop". A group that is
    // listed doesn't fall back to the plain "Shop".
    const bool hasOwnFile = std::find(key.G.begin(), key.G.end(), group) != key.G.end();
    const std::string name = hasOwnFile ? key.N + "-" + std::to_string(group) : key.N;
    const std::string path = SettingsManager::ChildPath(*this, name);
    auto child = SettingsFiles::Load(path + "-" + std::string(Environment::AssetSuffix), type);
    return child ? std::move(child) : SettingsFiles::Load(path, type);
}

void BaseSettingsCollection::CreateSettingsCollection(const eng::Type& type, Missing missing)
{
    for (const SettingKey& key : K) {
        // Covers AddChild too, so what a child throws while it initializes is treated like a
        // broken file.
        try {
            if (auto child = LoadChild(key, type)) {
                AddChild(std::move(child));
                continue;
            }
        } catch (...) {
            if (missing == Missing::Throw)
                throw;
            eng::logException(std::current_exception());
            continue;
        }
        const std::string message = "Settings file " + key.N + " Type " + type.name
            + " is missing in collection " + GetPath() + " !";
        if (missing == Missing::Throw)
            throw eng::Error(eng::ErrorKind::MissingAsset, message);
        eng::logError(message);
    }
}

void SettingsContainer::OnInitialize()
{
    CreateSettingsCollection(eng::typeOf<SettingObject>(), Missing::Throw);
}

void BaseSettingsCollection::OnStart()
{
    for (const auto& child : m_Children) {
        // Guarded one by one: after a failure the siblings still start.
        try {
            child->OnStart();
        } catch (...) {
            eng::logError("SettingObject " + child->GetPath()
                + " has broken OnStart!!! Exception: " + eng::describe(std::current_exception()));
        }
    }
}

const SettingObject* BaseSettingsCollection::FindChild(const eng::Guid& guid) const
{
    for (const auto& child : m_Children)
        if (child->GetGuid() == guid)
            return child.get();
    return nullptr;
}

} // namespace Corvane
