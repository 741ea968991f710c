#pragma once

#include "settings/SettingObject.h"

#include <memory>
#include <vector>

namespace Corvane {

/// Names one child of a collection's list.
struct SettingKey {
    DESCRIBED(SettingKey)
    FIELD(std::string, N); // the file's name
    FIELD(std::vector<uint32_t>, G); // the settings groups that have a file of their own, "N-group"
};

/// Settings that own other settings: those in the folder of its own name, beside its file. The tree loads depth
/// first, in a fixed order.
class BaseSettingsCollection : public SettingObject, public ILocatorSettings {
    DESCRIBED(BaseSettingsCollection, SettingObject)
public:
    FIELD(std::vector<SettingKey>, K); // the children of a list, in their order

    void Initialize() override;
    void OnStart() override;

    size_t GetChildCount() const { return m_Children.size(); }
    const SettingObject& GetChild(size_t index) const { return *m_Children.at(index); }
    const SettingObject* FindChild(const eng::Guid& guid) const; // a direct one, or none

protected:
    /// Loads the children.
    virtual void OnInitialize() = 0;

    /// A child that must exist: the tree can't do without it. With the environment's suffix, if there is such a file.
    template <class T>
    T* ConstructSettings(std::string_view settingName)
    {
        return static_cast<T*>(&Construct(settingName, eng::typeOf<T>()));
    }
    /// All children that the list names; missing and broken files are reported and left out.
    void CreateSettingsCollection(const eng::Type& type);
    SettingObject& AddChild(std::unique_ptr<SettingObject> child);

private:
    friend class BaseSettingsManager;
    SettingObject& Construct(std::string_view settingName, const eng::Type& type);

    std::vector<std::unique_ptr<SettingObject>> m_Children;
};

} // namespace Corvane
