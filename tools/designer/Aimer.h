#pragma once

#include "engine/data/Random.h"
#include "framework/IContext.h"

namespace Corvane {

class EnemyBase;
class WeaponUnit;

/// How people use the weapon: they let the crew aim, point roughly at whoever is nearest, or aim well.
enum class Hand { Still, Clumsy, Steady };

/// Holds a finger on the battlefield, as somebody with such a hand does.
class Aimer {
public:
    Aimer(Hand hand, IContext& field, uint32_t seed);
    void OnFrame(); // of a battle

private:
    void LookAgain(const WeaponUnit& weapon);
    std::vector<const EnemyBase*> InReach(const WeaponUnit& weapon) const;

    const Hand m_Hand;
    IContext& m_Field;
    eng::Generator m_Random;
    float m_Yaw = 0, m_Distance = 0; // where the finger points, as the weapon sees it
    float m_TimeLeft = 0; // seconds until the next look
    bool m_IsDown = false;
};

} // namespace Corvane
