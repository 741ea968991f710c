#pragma once

#include "engine/render/SolidVisual.h"

namespace Corvane {

class GameplayCommonSetting;

/// Lets a body flash and duck when it is hit, take on another colour for a while, and dissolve when it is
/// dead.
class AgentHitEffect final : public eng::Component {
    DESCRIBED(AgentHitEffect, eng::Component)
    FIELD(std::vector<eng::Handle<eng::SolidVisual>>, m_Renderers);
    FIELD(bool, DissolveControlledByAnim) = false; // the death's own animation does it
    FIELD(float, DissolveDelay) = 0.6f; // seconds
    FIELD(float, DissolveTime) = 0.8f;

public:
    /// Makes all that it needs later: battles take no memory.
    void OnNewInstance(const GameplayCommonSetting& common);
    void Spawn(); // whole and in its own colours
    void OnHit();
    void SetTint(eng::Colour colour); // fades in; without alpha: fades out
    void OnDead();
    void OnUpdate(float time);
    float GetDeadRequestedTime() const // seconds until nothing of it is left
    {
        return DissolveControlledByAnim ? 0 : DissolveDelay + DissolveTime;
    }

private:
    void ShowHit();
    void ShowColour();
    void ShowDissolved(float share);

    const GameplayCommonSetting* m_Common = nullptr;
    std::vector<std::shared_ptr<eng::Material>> m_Materials; // its own copies
    std::vector<eng::Vec3> m_Scales; // of the unhurt body
    float m_HitTimeLeft = 0; // seconds
    eng::Colour m_Tint;
    bool m_HasTint = false; // while it fades out it still has its colour
    float m_TintShare = 0;
    float m_DeadTime = -1; // since its death; negative: it lives
};

} // namespace Corvane
