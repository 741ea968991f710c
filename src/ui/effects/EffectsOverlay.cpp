/*
 * Keeps a pool of copies for each effect setting and lends one out per showing. Initialize starts
 * one Fill per setting without waiting for it; ShowEffect waits for the same template, takes an
 * idle copy or makes another, plays it and puts it back. Both tasks take a life token first and
 * check it after each wait, before they touch the pool again.
 */
#include "ui/effects/EffectsOverlay.h"

#include "engine/base/Error.h"
#include "framework/IContext.h"

namespace Corvane {

void EffectsOverlay::Initialize(IContext&)
{
    for (const EffectOverlaySettingId& effect : Settings<EffectOverlaySettingCollection>().GetAllSettingIds())
        eng::detach(Fill(effect));
}

eng::Task<> EffectsOverlay::Fill(EffectOverlaySettingId effect)
{
    const eng::CancelToken life = eng::life(*this);
    // A reference into a std::map stays valid while other entries are added, so it can be held
    // across the wait.
    Pool& pool = m_Pools[effect.GetGuid()];
    pool.Template = eng::load<AnimationHandler>(effect->m_Template);
    co_await pool.Template;
    life.throwIfCancelled();
    pool.Idle.emplace_back(&Copy(effect, pool));
}

AnimationHandler& EffectsOverlay::Copy(const EffectOverlaySettingId& effect, const Pool& pool) const
{
    const auto place = static_cast<size_t>(effect->m_Anchor);
    if (place >= m_Anchors.size())
        throw eng::Error(eng::ErrorKind::InvalidData,
            "Overlay has missing anchor setup for type " + eng::nameOf(effect->m_Anchor));
    return eng::copy(*pool.Template, m_Anchors[place].get());
}

eng::Task<> EffectsOverlay::ShowEffect(EffectOverlaySettingId effect)
{
    const eng::CancelToken life = eng::life(*this);
    Pool& pool = m_Pools.at(effect.GetGuid());
    co_await pool.Template;
    life.throwIfCancelled();
    if (pool.Idle.empty())
        pool.Idle.emplace_back(&Copy(effect, pool));
    // Out of the list while it plays, so a second showing meanwhile can't get the same copy.
    const eng::Handle<AnimationHandler> playing = pool.Idle.back();
    pool.Idle.pop_back();
    playing->object().setActive(true);
    co_await playing->PlayAnimationAsync(eng::Clock::Real); // also while a battle comes to rest
    life.throwIfCancelled();
    playing->object().setActive(false);
    pool.Idle.push_back(playing);
}

} // namespace Corvane
