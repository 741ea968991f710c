#pragma once

#include "engine/assets/Asset.h"
#include "ui/screens/ScreenHelpers.h"

#include <algorithm>

namespace Corvane {

/// Lets single entries of a list bring a template of their own; the other tiles are copies of the list's.
template <class T> class OwnTiles {
public:
    using Templates = std::vector<eng::AssetAddress>; // by entry; empty: the list's

    /// Before they are shown. Costs nothing once they are loaded; one that can't be looks like its
    /// neighbours.
    eng::Task<> Load(Templates wanted, eng::CancelToken life)
    {
        for (const eng::AssetAddress& own : wanted)
            if (!own.isEmpty() && !Find(own))
                try {
                    const eng::Asset<T> loaded = co_await eng::load<T>(own, life);
                    m_Loaded.push_back(loaded);
                } catch (...) {
                    if (eng::isCancelled(std::current_exception()))
                        throw; // its owner is gone
                }
    }

    /// All tiles in order, and shown.
    std::vector<T*> Populate(
        eng::Object& content, const T& original, const Templates& wanted, IWidgetProvider& widgets)
    {
        for (const eng::Handle<eng::Object>& tile : std::exchange(m_Tiles, {}))
            if (tile)
                widgets.DestroyWidget(*tile);
        const auto usual = std::ranges::count_if(wanted, [this](const auto& own) { return !Find(own); });
        std::vector<T*> tiles
            = PopulateChildWidgets(content, original, static_cast<size_t>(usual), widgets, Surplus::Hide);
        for (size_t i = 0; i < wanted.size(); ++i)
            if (const T* own = Find(wanted[i])) {
                T& tile = widgets.InstantiateWidget(*own, content);
                m_Tiles.emplace_back(&tile.object());
                tiles.insert(tiles.begin() + static_cast<std::ptrdiff_t>(i), &tile);
            }
        if (!m_Tiles.empty())
            for (size_t i = tiles.size(); i-- > 0;)
                tiles[i]->object().setFirst();
        return tiles;
    }

private:
    const T* Find(const eng::AssetAddress& own) const
    {
        const auto found = std::ranges::find(m_Loaded, own.text(), &eng::Asset<T>::address);
        return found == m_Loaded.end() ? nullptr : found->get();
    }

    std::vector<eng::Asset<T>> m_Loaded;
    std::vector<eng::Handle<eng::Object>> m_Tiles; // made of them
};

} // namespace Corvane
