/*
 * Plays one text with the clip, colour and clock that suit it. Without a leaving clip the first
 * clip is the whole show; with one, PlayForReaders adds a pause for reading and then the leaving
 * clip. Objects are reused, so Play sets everything anew.
 */
#include "ui/flyovers/FlyOverObject.h"

#include "engine/motion/Clip.h"
#include "engine/tasks/Wait.h"

namespace Corvane {

/// Gets both clips and a long text ready: battles take no memory.
void FlyOverObject::created()
{
    if (eng::Label* label = m_TextHandler->GetLabel()) {
        m_TextHandler->SetText("-123.45K!");
        label->renderedSize();
    }
    // A clip that isn't set is passed over.
    for (const eng::AssetRef<eng::Clip>* clip : {&m_Critical, &m_Normal})
        if (*clip)
            m_AnimationHandler->ResetToStart(*clip);
}

eng::Task<> FlyOverObject::Play(std::string_view value, bool critical)
{
    object().setActive(true);
    m_TextHandler->SetText(value, critical ? m_CriticalColor : m_NormalColor);
    const eng::AssetRef<eng::Clip>& clip = critical ? m_Critical : m_Normal;
    const eng::Clock clock = m_UseUnscaledTime ? eng::Clock::Real : eng::Clock::Game;
    return m_Leaving ? PlayForReaders(clip, clock) : m_AnimationHandler->PlayAnimationAsync(clip, clock);
}

eng::Task<> FlyOverObject::PlayForReaders(eng::AssetRef<eng::Clip> coming, eng::Clock clock)
{
    const eng::Handle<FlyOverObject> self(this); // reads as gone once it's back in its pool
    // Read before the first wait, while the label holds the text that Play has just set.
    const float seconds = GetReadingTime();
    co_await m_AnimationHandler->PlayAnimationAsync(coming, clock);
    co_await eng::delay(seconds, clock);
    if (self)
        co_await m_AnimationHandler->PlayAnimationAsync(m_Leaving, clock);
}

float FlyOverObject::GetReadingTime() const
{
    const eng::Label* label = m_TextHandler->GetLabel();
    const size_t characters = label ? label->characters().size() : 0;
    // 20 characters give 1.5 + 1 = 2.5 seconds by default; from 90 on it stays at 6. Without a
    // label the least time counts.
    return std::min(m_LeastSeconds + m_SecondsACharacter * static_cast<float>(characters), m_MostSeconds);
}

} // namespace Corvane
