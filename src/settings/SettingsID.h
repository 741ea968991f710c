#pragma once

#include "core/Locatable.h"
#include "engine/data/Guid.h"
#include "engine/types/Type.h"

#include <string>

namespace Corvane {

class SettingObject;

enum class Report { Silent, Missing };

/// What all references to settings have in common: the id, or none. Compared and hashed by it alone.
class SettingsIDBase {
public:
    const eng::Guid& GetGuid() const { return m_Guid; }
    bool IsEmpty() const { return m_Guid.isEmpty(); }

    /// In data: the 22 characters of the id, or the path of the settings file ("Gameplay/Attributes/Health").
    std::string toText() const;
    void setText(std::string_view text);
    std::string ToString() const; // the name of the settings, for messages

    bool operator==(const SettingsIDBase& other) const { return m_Guid == other.m_Guid; }

protected:
    SettingsIDBase() = default;
    explicit SettingsIDBase(const eng::Guid& guid)
        : m_Guid(guid)
    {
    }
    static const eng::Guid& GuidOf(const Locatable& setting);
    const SettingObject* Find(const std::type_info& wanted, Report report) const;
    void ReportWrongClass(const SettingObject& found, const std::type_info& wanted) const;

    eng::Guid m_Guid;
};

/// A reference to one settings object of class T. It is looked up on first use; services may do that from
/// OnStart on, when the whole tree stands.
template <class T> class SettingsID final : public SettingsIDBase {
public:
    SettingsID() = default;
    explicit SettingsID(const eng::Guid& guid)
        : SettingsIDBase(guid)
    {
    }
    SettingsID(const T& setting)
        : SettingsIDBase(GuidOf(setting))
        , m_CachedSetting(&setting)
    {
    }

    /// None, with an error in the log, when the id is empty or leads nowhere.
    const T* GetSettings() const { return Resolve(Report::Missing); }
    const T* operator->() const; // throws for none
    const T& operator*() const { return *operator->(); }
    /// Whether it leads to such settings. An empty reference is silently invalid.
    bool IsValid(Report report = Report::Missing) const { return !IsEmpty() && Resolve(report); }
    /// Whether this version of the game has it: saved games may come from another one.
    bool IsKnown() const { return IsValid(Report::Silent); }
    void setText(std::string_view text)
    {
        m_CachedSetting = nullptr;
        SettingsIDBase::setText(text);
    }

private:
    const T* Resolve(Report report) const
    {
        if (m_CachedSetting)
            return m_CachedSetting;
        if (const SettingObject* found = Find(typeid(T), report)) {
            m_CachedSetting = dynamic_cast<const T*>(found);
            if (!m_CachedSetting && report == Report::Missing)
                ReportWrongClass(*found, typeid(T));
        }
        return m_CachedSetting;
    }

    mutable const T* m_CachedSetting = nullptr;
};

[[noreturn]] void ThrowMissingSettings(const SettingsIDBase& id, const std::type_info& wanted);

template <class T> const T* SettingsID<T>::operator->() const
{
    if (const T* settings = GetSettings())
        return settings;
    ThrowMissingSettings(*this, typeid(T));
}

} // namespace Corvane

template <class T> struct std::hash<Corvane::SettingsID<T>> {
    size_t operator()(const Corvane::SettingsID<T>& id) const { return id.GetGuid().hash(); }
};
