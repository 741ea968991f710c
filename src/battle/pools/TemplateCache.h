#pragma once

#include "core/pools/ObjectCache.h"
#include "engine/assets/Asset.h"

namespace Corvane {

/// A pool whose templates are assets. It loads each once and holds it until it is cleared.
template <class NAME, class TYPE> class TemplateCache : public ObjectCache<NAME, TYPE> {
public:
    void Clear()
    {
        ObjectCache<NAME, TYPE>::Clear();
        m_LoadedTemplates.clear();
        std::exchange(m_Loading, {}).cancel();
    }

protected:
    /// Brings the number of idle copies to `count`. Of several calls that wait for the same template the
    /// first one makes the copies.
    eng::Task<> FillUp(NAME name, eng::AssetAddress address, int count)
    {
        if (!this->HasTemplate(name)) {
            const auto [entry, isNew] = m_LoadedTemplates.try_emplace(name);
            if (isNew)
                entry->second = eng::load<TYPE>(address, m_Loading.token());
            const eng::Asset<TYPE> loaded = entry->second;
            try {
                co_await loaded;
            } catch (...) {
                m_LoadedTemplates.erase(name); // a later call may try again
                throw;
            }
            if (this->HasTemplate(name))
                co_return; // who waited before us makes the copies
            this->Allocate(name, *loaded, 0);
        }
        const auto loaded = m_LoadedTemplates.find(name);
        const int missing = count - this->Count(name);
        if (missing > 0 && loaded != m_LoadedTemplates.end())
            co_await this->AllocateAsync(name, *loaded->second, missing);
    }

private:
    std::unordered_map<NAME, eng::Asset<TYPE>> m_LoadedTemplates;
    eng::CancelSource m_Loading;
};

} // namespace Corvane
