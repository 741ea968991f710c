#include "ui/flyovers/FlyOverObject.h"

#include "engine/motion/Clip.h"

namespace Corvane {

/// Gets both clips and a long text ready: battles take no memory.
void FlyOverObject::created()
{
    if (eng::Label* label = m_TextHandler->GetLabel()) {
        m_TextHandler->SetText("-123.45K!");
        label->renderedSize();
    }
    for (const eng::AssetRef<eng::Clip>* clip : {&m_Critical, &m_Normal})
        if (*clip)
            m_AnimationHandler->ResetToStart(*clip);
}

eng::Task<> FlyOverObject::Play(std::string_view value, bool critical)
{
    object().setActive(true);
    m_TextHandler->SetText(value, critical ? m_CriticalColor : m_NormalColor);
    return m_AnimationHandler->PlayAnimationAsync(
        critical ? m_Critical : m_Normal, m_UseUnscaledTime ? eng::Clock::Real : eng::Clock::Game);
}

void FlyOverObject::Stop()
{
    m_AnimationHandler->Stop();
    object().setActive(false);
}

} // namespace Corvane
