#pragma once

#include "CountedSounds.h"
#include "TestGame.h"
#include "abilities/attributes/AttackAttributeSetting.h"
#include "abilities/attributes/SetupAttributeSettings.h"
#include "battle/GameplayCommonSetting.h"
#include "battle/agents/AgentService.h"
#include "battle/agents/attacks/ProjectileAttackActionSetting.h"
#include "battle/agents/enemies/EnemyBase.h"
#include "battle/agents/projectiles/ProjectileManager.h"
#include "battle/agents/units/UnitBase.h"
#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/field/FieldDescription.h"

namespace Corvane {

/// A battle without a run: a field 20 wide and 50 long, a wall with 1000 health at z 0, and kinds of agents
/// that the test makes. Figures are plain numbers: no chances, no bonuses.
struct BattleFixture : testing::Test {
    BattleFixture();
    ~BattleFixture() override;

    // --- before the first frame
    /// Walks 2 units a second, strikes the wall once a second for 5.
    BaseEnemySetting& AddEnemy(const char* name, double health = 30);
    ProjectileAttackActionSetting& AddAttack(const char* name, double damage = 10);
    /// Its card has the level 1. Attacks once a second, and has 20 health.
    int AddUnit(const char* name, const char* templateName, const ProjectileAttackActionSetting& attack,
        const ProjectileAttackActionSetting* second = nullptr);
    static ItemAttribute Of(const AttributeSettings& attribute, double value);
    void Write(const std::string& path, const std::string& text) const; // an asset

    // --- the battle; starts with the first of these calls
    EnemyBase& Spawn(const BaseEnemySetting& enemy, eng::Vec3 position);
    UnitBase& SpawnUnit(int uid, eng::Vec3 position);
    void Advance(double seconds, float step = 0.02f);
    AgentService& Agents() { return Service<AgentService>(); }
    WallDefendedBase& Wall() const { return *m_Wall; }
    template <class T> T& Service()
    {
        Start();
        return Scene.Service<T>();
    }

    CountedSounds Sounds; // of the battle
    const TemporaryFolder Assets;
    TestGame Game{Assets.Path()};
    Context Scene;
    GameplayCommonSetting& Common = Game.Settings<GameplayCommonSetting>();
    const ResourceGroupId Health{eng::Guid::random()}, Shield{eng::Guid::random()};
    SetupAttributeSettings& MaxHealth = Game.Add<SetupAttributeSettings>("Max Health");
    SetupAttributeSettings& MaxShield = Game.Add<SetupAttributeSettings>("Max Shield");
    SetupAttributeSettings& MoveSpeed = Game.Add<SetupAttributeSettings>("Move Speed");
    SetupAttributeSettings& TopSpeed = Game.Add<SetupAttributeSettings>("Top Speed");
    SetupAttributeSettings& Cooldown = Game.Add<SetupAttributeSettings>("Cooldown");
    SetupAttributeSettings& Range = Game.Add<SetupAttributeSettings>("Range");
    SetupAttributeSettings& Shots = Game.Add<SetupAttributeSettings>("Shots");
    SetupAttributeSettings& ShotSpeed = Game.Add<SetupAttributeSettings>("Shot Speed");
    SetupAttributeSettings& ShotSize = Game.Add<SetupAttributeSettings>("Shot Size");
    AttackAttributeSetting& Damage = Game.Add<AttackAttributeSetting>("Damage");

private:
    ResourceSetup FullHealth() const;
    void Start();

    std::unique_ptr<DependencyManager> m_Services;
    FieldDescription* m_Field = nullptr;
    WallDefendedBase* m_Wall = nullptr;
    AttributeAgentSetting m_WallAttributes;
    bool m_IsStarted = false;
};

} // namespace Corvane
