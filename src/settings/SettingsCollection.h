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

    std::vector<SettingsID<T>> GetAllSettingIds() const
    {
        std::vector<SettingsID<T>> ids;
        for (size_t i = 0; i < GetChildCount(); ++i)
            ids.emplace_back((*this)[i]);
        return ids;
    }

protected:
    void OnInitialize() override
    {
        this->CreateSettingsCollection(eng::typeOf<T>(), BaseSettingsCollection::Missing::LeaveOut);
    }
};

} // namespace Corvane
