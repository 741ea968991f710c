#pragma once

#include "battle/BattleIds.h"
#include "device/IFeelAction.h"
#include "device/ISoundService.h"
#include "ui/UiIds.h"

namespace Corvane {

class IContext;
class Particle;
class ParticleManager;

/// What one sees, hears and feels of a battle. Ids without settings do nothing.
class BattleEffects {
public:
    BattleEffects() = default;
    explicit BattleEffects(IContext& context);

    Particle* Spawn(const ParticleSettingId& particle, eng::Vec3 position,
        const eng::Quat& rotation = eng::Quat(1, 0, 0, 0), float scale = 1) const;
    void ShowDamage(int spawnIndex, eng::Vec3 position, int64_t damage, bool isCritical,
        const FlyOverSettingId& kind = {}) const; // empty: as enemies are hit
    void ShowWord(
        int spawnIndex, eng::Vec3 position, const FlyOverSettingId& kind, const std::string& word) const;
    /// One hears on which side of the field it is.
    SoundId Play(const AudioActionSettingsId& sound, eng::Vec3 position = eng::Vec3(0)) const;
    void KeepAlive(SoundId sound) const
    {
        if (m_SoundService && sound.Value)
            m_SoundService->KeepAlive(sound);
    }
    void Stop(SoundId sound) const
    {
        if (m_SoundService && sound.Value)
            m_SoundService->Stop(sound);
    }
    void Feel(const FeelActionSettingsId& action, const IFeelAction::Source& source = {}) const
    {
        if (m_FeelAction && !action.IsEmpty())
            m_FeelAction->Start(action, source);
    }

private:
    ParticleManager* m_ParticleManager = nullptr;
    ISoundService* m_SoundService = nullptr;
    IFeelAction* m_FeelAction = nullptr;
};

} // namespace Corvane
