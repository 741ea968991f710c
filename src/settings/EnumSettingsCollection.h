#pragma once

#include "settings/SettingsCollection.h"

#include <map>

namespace Corvane {

/// One child for each value of an enumeration; its file bears the value's name.
template <class TEnum, class T> class EnumSettingsCollection : public SettingsCollection<T> {
    DESCRIBED_TEMPLATE(EnumSettingsCollection, SettingsCollection<T>)
public:
    const T* GetChild(TEnum key) const // none for a value without settings
    {
        const auto found = m_EnumSettings.find(key);
        return found == m_EnumSettings.end() ? nullptr : found->second;
    }
    TEnum GetEnum(const T& setting) const
    {
        return static_cast<TEnum>(eng::namesOf<TEnum>().valueOf(setting.GetName()));
    }

protected:
    void OnInitialize() override
    {
        SettingsCollection<T>::OnInitialize();
        m_EnumSettings.clear();
        for (size_t i = 0; i < this->GetChildCount(); ++i)
            m_EnumSettings[GetEnum((*this)[i])] = &(*this)[i];
    }

private:
    std::map<TEnum, const T*> m_EnumSettings;
};

} // namespace Corvane
