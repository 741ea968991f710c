#pragma once

#include "engine/base/Maths.h"
#include "ui/UiIds.h"

#include <string>
#include <vector>

namespace Corvane {

class IContext;
class IFlyOverManager;

/// The numbers that pop up where somebody is hurt, and the words where somebody isn't. Quick hits on one
/// become one number, and only so many are seen at once: players read the large ones, not all.
class DamageNumbers {
public:
    void Initialize(IContext& context);
    /// `spawnIndex` names whom it hurts.
    void Add(int spawnIndex, eng::Vec3 position, int64_t damage, bool isCritical,
        const FlyOverSettingId& kind = {}); // empty: as enemies are hit
    /// Only while nothing else is seen over that one.
    void AddWord(int spawnIndex, eng::Vec3 position, const FlyOverSettingId& kind, const std::string& word);
    void OnUpdate(float time);
    void Clear() { m_Numbers.clear(); }

private:
    static constexpr size_t Most = 12;
    struct Number {
        int SpawnIndex;
        eng::Vec3 Position;
        int64_t Damage;
        bool IsCritical;
        FlyOverSettingId Kind{};
        std::string Word{}; // in place of the damage
        float Age = 0; // seconds
        bool IsShown = false;
    };
    static float WidthOf(const Number& number);
    void MoveFromOthers(Number& number) const;
    void Show(const Number& number);

    IContext* m_Context = nullptr;
    IFlyOverManager* m_FlyOverManager = nullptr; // none in a scene without an interface
    FlyOverSettingId m_EnemyHit;
    std::vector<Number> m_Numbers; // gathering or seen
};

} // namespace Corvane
