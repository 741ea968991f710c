/*
 * Moves the enemies around it towards the wall each time its support is due. SupportEnemy keeps
 * the timer and calls Support, and the setting gives the radius, the cooldown and the distance for
 * each kind.
 */
#include "battle/agents/enemies/SpecialEnemySettings.h"
#include "battle/agents/enemies/SupportEnemy.h"

namespace Corvane {

/// Carries those around it forward to the wall; how far depends on their kind. Decoys don't fool it.
class TeleporterEnemy final : public SupportEnemy {
    DESCRIBED(TeleporterEnemy, SupportEnemy)

    void OnNewInstance(const EnemySettingId& enemyId, IContext& context) override
    {
        SupportEnemy::OnNewInstance(enemyId, context);
        // Kept for the instance's whole life; the check below lets Support use it without another.
        m_TeleporterSetting = eng::as<const TeleporterEnemySetting>(&EnemySetting());
        if (!m_TeleporterSetting)
            throw eng::Error(eng::ErrorKind::InvalidData,
                "a teleporter needs a TeleporterEnemySetting: " + enemyId.ToString());
        m_SupportCooldown = m_TeleporterSetting->TeleportCooldown;
    }

    void Support() override
    {
        bool anyMoved = false;
        for (EnemyBase* fellow : FindFellows(m_TeleporterSetting->TeleportRadius)) {
            const int distance = m_TeleporterSetting->GetTeleportDistance(fellow->Id());
            // Kinds that aren't in the table have distance 0 and stay where they are.
            if (distance <= 0)
                continue;
            ShowDeed(EnemyDeed::Carries, fellow->GetPosition());
            // The effect is shown twice: above at the old place, here at the one that
            // TeleportToWall returns. The first must therefore come before the move.
            ShowDeed(EnemyDeed::Carries, fellow->TeleportToWall(static_cast<float>(distance)));
            anyMoved = true;
        }
        ShowDeed(anyMoved ? EnemyDeed::Helps : EnemyDeed::HelpsNobody);
    }

    void Attack() override { Shoot(WayToWall(Decoys::Ignore)); }

    const TeleporterEnemySetting* m_TeleporterSetting = nullptr;
};

} // namespace Corvane
