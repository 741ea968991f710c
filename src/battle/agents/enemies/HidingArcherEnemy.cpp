#include "battle/agents/enemies/ArcherEnemy.h"

namespace Corvane {

/// Vanishes for a while as soon as its arrow has landed, unless somebody has hurt it just before or holds it
/// fast. Nothing hits it then.
class HidingArcherEnemy final : public ArcherEnemy {
    DESCRIBED(HidingArcherEnemy, ArcherEnemy)
    FIELD(float, m_HideDuration) = 5; // seconds
    FIELD(float, m_LastDamageDuration) = 0.8f; // seconds after a wound in which it can't hide

    void Spawn(eng::Vec3 worldPosition, AgentService& owner, int spawnIndex) override
    {
        ArcherEnemy::Spawn(worldPosition, owner, spawnIndex);
        Reset();
    }

    bool IsValidTarget() const override { return !m_IsHidden && ArcherEnemy::IsValidTarget(); }

    void OnProjectileSpawned(float timeToHit) override
    {
        if (m_HideTimer <= 0) // by design a shot from its hiding place changes nothing
            m_HideTimer = timeToHit;
    }

    void OnDamageReceived() override { m_LastDamageTimer = m_LastDamageDuration; }

    void OnUpdateInternal(float time) override
    {
        ArcherEnemy::OnUpdateInternal(time);
        Fade(m_IsHidden ? -time : time);
        m_LastDamageTimer -= time;
        if (m_HideTimer <= 0)
            return;
        m_HideTimer -= time;
        if (m_HideTimer > 0)
            return;
        if (m_IsHidden) {
            ShowDeed(EnemyDeed::Returns);
            SetVisible(true);
        } else if (MoveSpeedMultiplier() > 0 && m_LastDamageTimer <= 0) {
            ShowDeed(EnemyDeed::Vanishes);
            SetVisible(false);
            m_HideTimer = m_HideDuration;
        }
    }

    void OnDead() override
    {
        Reset();
        ArcherEnemy::OnDead();
    }

    void Reset()
    {
        m_HideTimer = m_LastDamageTimer = 0;
        if (m_IsHidden)
            SetVisible(true);
        Fade(FadeTime);
    }

    void SetVisible(bool isVisible)
    {
        m_IsHidden = !isVisible;
        SetCollidersActive(isVisible);
        Bars().SetActive(isVisible);
    }

    void Fade(float time) // less than 0: away
    {
        const float shown = std::clamp(m_Shown + time / FadeTime, 0.f, 1.f);
        if (!Model() || std::exchange(m_Shown, shown) == shown)
            return;
        Model()->setEnabled(shown > 0);
        Model()->setColour({1, 1, 1, shown});
    }

    static constexpr float FadeTime = 0.25f; // seconds
    float m_Shown = 1; // 0 to 1: how much of it is seen
    float m_HideTimer = 0; // seconds until it vanishes, or comes back; 0: neither
    float m_LastDamageTimer = 0; // seconds in which it can't hide
    bool m_IsHidden = false;
};

} // namespace Corvane
