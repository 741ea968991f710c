#pragma once

#include "engine/base/Maths.h"

#include <array>

namespace Corvane {

class EnemyGameplayBar;

/// Shows the health of a boss elsewhere than above its head.
class IEnemyHealth {
public:
    virtual void SetProgress(int64_t currentHealth, int64_t maxHealth) = 0;

protected:
    ~IEnemyHealth() = default;
};

/// The bars above an enemy: its shield's, and when that is broken its health's. Each may be none.
class EnemyBars {
public:
    struct Level {
        int64_t Now, Most;
    };
    void Begin(EnemyGameplayBar* health, EnemyGameplayBar* defense); // hidden
    void ShowHealth(Level health) const;
    void ShowDefense(Level defense) const;
    void HideDefense() const;
    void Hide() const;
    void SetActive(bool isActive) const; // without a change of what they show later
    void StepAside(eng::Vec3 place) const; // in their parent
    void ShowHealthAt(IEnemyHealth* elsewhere); // in place of its own bar; none: there again

private:
    std::array<EnemyGameplayBar*, 2> m_Bars{}; // of its health and its shield: they go with its body
    IEnemyHealth* m_Elsewhere = nullptr;
};

} // namespace Corvane
