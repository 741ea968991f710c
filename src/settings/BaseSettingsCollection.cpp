#include "settings/BaseSettingsCollection.h"

#include "core/FeatureFlag.h"
#include "engine/base/Log.h"
#include "settings/BaseSettingsManager.h"
#include "settings/SettingsFiles.h"

namespace Corvane {

void BaseSettingsCollection::Initialize()
{
    m_Children.clear();
    OnInitialize();
    for (const auto& child : m_Children)
        if (dynamic_cast<const ILocatorSettings*>(child.get()))
            BaseSettingsManager::Locator().Register(*child);
}

SettingObject& BaseSettingsCollection::AddChild(std::unique_ptr<SettingObject> child)
{
    m_Children.push_back(std::move(child));
    SettingObject& added = *m_Children.back();
    BaseSettingsManager::Enter(added);
    added.Initialize();
    return added;
}

SettingObject& BaseSettingsCollection::Construct(std::string_view settingName, const eng::Type& type)
{
    const std::string path = BaseSettingsManager::ChildPath(*this, settingName);
    if (BaseSettingsManager::UsesDefaults()) {
        auto made = eng::make<SettingObject>(type.name);
        made->SetPath(path);
        made->SetGuid(eng::Guid::random());
        return AddChild(std::move(made));
    }
    auto child = SettingsFiles::Load(path + "-" + std::string(Environment::AssetSuffix), type);
    if (!child)
        child = SettingsFiles::Load(path, type);
    if (!child)
        throw eng::Error(eng::ErrorKind::MissingAsset,
            "the settings " + path + " (" + type.name + ") are missing, and the game can't do without them");
    return AddChild(std::move(child));
}

void BaseSettingsCollection::CreateSettingsCollection(const eng::Type& type)
{
    const uint32_t group = BaseSettingsManager::Group();
    for (const SettingKey& key : K) {
        const bool hasOwnFile = std::find(key.G.begin(), key.G.end(), group) != key.G.end();
        const std::string name = hasOwnFile ? key.N + "-" + std::to_string(group) : key.N;
        eng::guard(nullptr, [&] {
            auto child = SettingsFiles::Load(BaseSettingsManager::ChildPath(*this, name), type);
            if (child)
                AddChild(std::move(child));
            else
                eng::logError("Settings file " + name + " Type " + type.name + " is missing in collection " + GetPath()
                    + " !");
        });
    }
}

void BaseSettingsCollection::OnStart()
{
    for (const auto& child : m_Children) {
        try {
            child->OnStart();
        } catch (...) {
            eng::logError("SettingObject " + child->GetPath() + " has broken OnStart!!! Exception: "
                + eng::describe(std::current_exception()));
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
