#pragma once

#include "engine/assets/Asset.h"
#include "engine/assets/AssetRef.h"
#include "engine/tasks/Cancel.h"

namespace Corvane {

/// The temple among its trees: the figure of the period's blessing stands in it, and what the player has lit
/// burns on the altars before it.
class TempleGrove final : public eng::Component {
    DESCRIBED(TempleGrove, eng::Component)
    FIELD(eng::Handle<eng::Object>, m_FigurePlace);
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Flames); // one for each altar

public:
    void ShowFlame(size_t altar, bool burns)
    {
        if (altar < m_Flames.size())
            m_Flames[altar]->setActive(burns);
    }
    void ShowFigure(const eng::AssetAddress& figure)
    {
        if (!(m_Figure == figure))
            eng::detach(Load(m_Figure = figure));
    }

private:
    eng::Task<> Load(eng::AssetAddress figure)
    {
        const eng::CancelToken life = eng::life(*this);
        const auto loaded = co_await eng::load<eng::Object>(figure, life);
        if (!(m_Figure == figure))
            co_return; // another period has begun meanwhile
        for (eng::Object* old :
            std::vector(m_FigurePlace->children().begin(), m_FigurePlace->children().end()))
            eng::destroy(old);
        eng::copy(*loaded, m_FigurePlace.get());
    }

    eng::AssetAddress m_Figure; // that stands there, or is about to
};

} // namespace Corvane
