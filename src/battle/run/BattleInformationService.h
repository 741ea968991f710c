#pragma once

#include "battle/BattleIds.h"
#include "battle/agents/IBattleListener.h"
#include "battle/run/BattleCombatTotals.h"
#include "cards/CardIds.h"
#include "castle/CastleIds.h"
#include "core/Lifecycle.h"

#include <unordered_map>

namespace Corvane {

class GameplayService;
class ICharacterService;

/// What one unit, the wall or its commander did in a run.
struct BattleDamageEntry {
    UnitSettingId Unit; // two of these three are empty
    WallSkinSettingsId Wall;
    CharacterSettingId Character;
    int64_t TotalDamage = 0; // what enemies lost
    int64_t TotalHits = 0; // what they would have lost with endless health
    float Dps = 0; // damage a second, since it came
    int Level = 0; // by the bonus cards that it has
};

/// The statistics of the run; those of the last one stay until the next is prepared.
class BattleInformationService final : public IInitializeWithContext,
                                       public IStarteableWithContext,
                                       public IBattleListener {
public:
    void Initialize(IContext& context) override;
    void OnStart(IContext& context) override;
    void ClearData();

    BattleCombatTotals GetCombatTotals() const;
    std::optional<double> GetAim() const; // the share of the player's shots that he aimed at somebody
    double GetCrewShare() const; // of all shots of his weapon; 0 after too few to tell
    int64_t GetDamage(const eng::Guid& owner) const; // by a unit's settings, the wall's or the leader's
    std::vector<BattleDamageEntry> GetSortedDamageInfo() const; // who did most a second comes first

private:
    void AgentDamage(const eng::Guid& owner, const eng::Guid& action, int64_t change, int64_t hit) override;
    void EnemyDied(EnemyBase&) override { ++m_EnemiesKilled; }
    void UnitSpawned(UnitBase& unit) override;
    void UnitBonusChanged(UnitBase& unit, int bonus) override;
    void ShotAimed(bool atSomebody) override;
    void ShotByCrew() override { ++m_CrewShots; }
    void OnRerolled();

    struct Fighter {
        int64_t Damage = 0, Hits = 0;
        int Level = 0;
        int SpawnTime = 0; // seconds of the run
        bool IsUnit = false;
    };
    /// None for enemies, who hurt each other too.
    std::optional<BattleDamageEntry> GetEntry(const eng::Guid& guid, const Fighter& fighter) const;

    GameplayService* m_GameplayService = nullptr;
    const ICharacterService* m_Characters = nullptr; // may be none
    std::unordered_map<eng::Guid, Fighter> m_Fighters; // by the settings of units and walls
    int m_EnemiesKilled = 0, m_AimedShots = 0, m_ShotsAtNobody = 0, m_CrewShots = 0;
};

} // namespace Corvane
