#include "engine/ui/EffectView.h"

#include "engine/render/ParticleEffect.h"

namespace eng {

void EffectView::lateUpdate()
{
    auto* effect = get<ParticleEffect>();
    if (!effect)
        return;
    effect->setIsInCanvas(true);
    const bool isPlaying = effect->isPlaying();
    if (isPlaying || m_wasPlaying) // the last ones must go, too
        changed();
    m_wasPlaying = isPlaying;
}

void EffectView::paint(Painter& painter) const
{
    const auto* effect = get<ParticleEffect>();
    if (!effect)
        return;
    static PaintList particles; // kept, so that painting allocates nothing
    particles.clear();
    effect->paintInCanvas(particles);
    if (!particles.indices.empty())
        painter.mesh(particles.vertices, particles.indices);
}

} // namespace eng
