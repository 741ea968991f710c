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

/// Settings that own other settings: those in the folder of its own name, beside its file. The tree loads
/// depth first, in a fixed order.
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

    enum class Missing {
        LeaveOut, // and report it, as with broken files
        Throw, // the tree can't do without them
    };
    /// All children that the list names. A file with the environment's name behind its own comes first.
    void CreateSettingsCollection(const eng::Type& type, Missing missing);
    SettingObject& AddChild(std::unique_ptr<SettingObject> child);

private:
    friend class SettingsManager;

    std::unique_ptr<SettingObject> LoadChild(const SettingKey& key, const eng::Type& type) const;

    std::vector<std::unique_ptr<SettingObject>> m_Children;
};

/// Settings of several classes that belong together. All of them must be there.
class SettingsContainer : public BaseSettingsCollection {
    DESCRIBED(SettingsContainer, BaseSettingsCollection)
protected:
    void OnInitialize() override;
};

} // namespace Corvane
