#pragma once

#include "core/Locatable.h"
#include "engine/types/Described.h"
#include "settings/ShortId.h"

namespace Corvane {

class DependencyLocator;

/// Settings that services find by class. Others are found through the ids that refer to them.
class ILocatorSettings : public virtual Locatable { };

/// The base of everything that designers author: one JSON file below data/settings, known by its id. It
/// belongs to the settings tree and doesn't change once that is loaded.
class SettingObject : public virtual Locatable {
    DESCRIBED(SettingObject)
public:
    FIELD(ShortId, ID);

    const eng::Guid& GetGuid() const { return ID.Value; }
    std::string GetId() const { return ID.toText(); }
    void SetGuid(const eng::Guid& guid) { ID.Value = guid; }
    const std::string& GetName() const { return m_Name; } // that of its file
    const std::string& GetPath() const { return m_Path; } // below data/settings, as references may write it
    void SetPath(std::string_view path);
    std::string ToString() const;

    /// While the tree loads, children first: others can't be asked yet.
    virtual void Initialize() { }
    /// Once, when the whole tree stands.
    virtual void OnStart() { }

private:
    std::string m_Name, m_Path;
};

} // namespace Corvane
