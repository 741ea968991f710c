#pragma once

#include "settings/BaseSettingsCollection.h"
#include "settings/SettingsID.h"

namespace Corvane {

/// Children of one class, named by the list in the collection's file.
template <class T> class SettingsCollection : public BaseSettingsCollection {
    DESCRIBED_TEMPLATE(SettingsCollection, BaseSettingsCollection)
public:
    const T& operator[](size_t index) const { return dynamic_cast<const T&>(GetChild(index)); }
    const T* Find(const SettingsID<T>& id) const { return dynamic_cast<const T*>(FindChild(id.GetGuid())); }

    const std::vector<SettingsID<T>>& GetAllSettingIds() const
    {
        for (size_t i = m_Ids.size(); i < GetChildCount(); ++i) // some are asked for each second
            m_Ids.emplace_back((*this)[i]);
        return m_Ids;
    }

protected:
    void OnInitialize() override
    {
        this->CreateSettingsCollection(eng::typeOf<T>(), BaseSettingsCollection::Missing::LeaveOut);
    }

private:
    mutable std::vector<SettingsID<T>> m_Ids; // of the children, found when they are first asked for
};

} // namespace Corvane
