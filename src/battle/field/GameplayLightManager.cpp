#include "battle/field/ArenaSpawner.h"
#include "battle/run/spawning/EnemySpawnService.h"
#include "engine/objects/Scene.h"
#include "engine/render/MainLight.h"
#include "engine/tasks/Time.h"
#include "framework/IContext.h"
#include "ui/screens/IScreenTransparency.h"

namespace Corvane {

/// The light over the field, whose own sun lies below this object. Wave by wave the evening comes. While a
/// screen hides the field its sun is off: the world behind that screen may bring another one.
class GameplayLightManager final : public eng::Component,
                                   public IInitializeWithContext,
                                   public IScreenTransparency {
    DESCRIBED(GameplayLightManager, eng::Component)
    FIELD(eng::Colour, m_EveningSun); // in the last wave, as the next
    FIELD(eng::Colour, m_EveningAmbient);
    FIELD(eng::Colour, m_EveningShadow);
    FIELD(float, m_EveningFogStart) = 26;
    FIELD(float, m_SecondsToEvening) = 30; // when all waves come at once

    EnemySpawnService* m_EnemySpawnService = nullptr;
    eng::Handle<eng::MainLight> m_Sun;
    struct Light {
        eng::Colour Sun, Ambient, Shadow;
        float FogStart = 0;
    };
    Light m_Day; // what the field begins with
    float m_Evening = 0; // 0..1
    bool m_IsUnderground = false;

    void Initialize(IContext& context) override
    {
        m_EnemySpawnService = context.Services().Require<EnemySpawnService>();
    }

    void SetTransparency(bool transparent) override
    {
        if (m_Sun)
            m_Sun->setEnabled(transparent);
    }

    void update() override
    {
        const int waves = m_EnemySpawnService ? m_EnemySpawnService->GetMaxWaveNumber() : 0;
        if (waves < 2) // before and after the battle everything stays as it is
            return;
        if ((!m_Sun && !FindSun()) || m_IsUnderground)
            return;
        const float wanted
            = static_cast<float>(m_EnemySpawnService->GetWaveIndex()) / static_cast<float>(waves - 1);
        const float evening = std::min(wanted, m_Evening + eng::frameTime() / m_SecondsToEvening);
        if (evening > m_Evening)
            Show(m_Evening = evening);
    }

    bool FindSun()
    {
        m_Sun = object().below<eng::MainLight>();
        if (!m_Sun)
            return false;
        const eng::Scene& scene = *object().scene();
        m_Day = {m_Sun->colour(), scene.ambient, scene.shadow, m_Sun->fogStart()};
        m_Evening = 0;
        m_IsUnderground = object().below<Arena>()->m_IsUnderground;
        return true;
    }

    void Show(float evening) const
    {
        const auto blend = [evening](eng::Colour day, eng::Colour night) {
            return eng::Colour(day * (1 - evening) + night * evening);
        };
        m_Sun->setColour(blend(m_Day.Sun, m_EveningSun));
        m_Sun->setFog(eng::mix(m_Day.FogStart, m_EveningFogStart, evening), m_Sun->fogEnd());
        eng::Scene& scene = *object().scene();
        scene.ambient = blend(m_Day.Ambient, m_EveningAmbient);
        scene.shadow = blend(m_Day.Shadow, m_EveningShadow);
    }
};

} // namespace Corvane
