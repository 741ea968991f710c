#pragma once

#include <array>
#include <memory>
#include <vector>

namespace Corvane {

class EnemyBase;

enum class EnemyStateKind { Walk, Wait, Knockback, AttackTrap, AttackWall, SelfDespawn, Dead, Count };

/// What an enemy does just now. It is made once and serves all lives of the enemy.
class EnemyState {
public:
    EnemyState(EnemyBase& enemy, EnemyStateKind kind)
        : m_Enemy(enemy)
        , m_Kind(kind)
    {
    }
    EnemyState(const EnemyState&) = delete;
    EnemyState& operator=(const EnemyState&) = delete;
    virtual ~EnemyState() = default;

    EnemyStateKind Kind() const { return m_Kind; }
    virtual void Start() { } // of each life
    virtual void Enter() { }
    virtual void Update(float time) { static_cast<void>(time); }
    virtual void Exit() { }

protected:
    EnemyBase& m_Enemy;

private:
    EnemyStateKind m_Kind;
};

/// All states of one enemy. Hundreds of these run in every frame, so a state is found by its number.
class EnemyStateMachine {
public:
    /// In their order: a life begins with the first.
    template <class State, class... Setup> void Add(EnemyBase& enemy, const Setup&... setup)
    {
        m_States.push_back(std::make_unique<State>(enemy, setup...));
        m_ByKind[static_cast<size_t>(m_States.back()->Kind())] = m_States.back().get();
    }
    bool Has(EnemyStateKind kind) const { return m_ByKind[static_cast<size_t>(kind)]; }

    void Start();
    void Switch(EnemyStateKind kind); // stays, with an error in the log, when the enemy can't do that
    void Next();
    void Update(float time)
    {
        if (m_Current)
            m_Current->Update(time);
    }
    void Finish() { m_Current = nullptr; }

private:
    void SwitchTo(EnemyState& state);

    std::vector<std::unique_ptr<EnemyState>> m_States;
    std::array<EnemyState*, static_cast<size_t>(EnemyStateKind::Count)> m_ByKind{};
    EnemyState* m_Current = nullptr;
};

} // namespace Corvane
