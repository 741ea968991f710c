#pragma once

#include "battle/run/GameplayService.h"
#include "designer/HeadlessGame.h"

namespace Corvane {

struct MatchRequest;

/// The whole game with an open battlefield, but without its screens, which would take most of the time: for
/// battles that programs fight.
class OpenField {
public:
    static inline const HeadlessGame::Phone SlowPhone{.Frame = 1 / 30.};
    explicit OpenField(uint32_t seed, const HeadlessGame::Phone& phone = SlowPhone); // seed: of all chance

    IContext& Context() const { return *m_Context; } // of the field; it knows all services of the game too
    template <class T> T& Service() const { return m_Context->Service<T>(); }
    GameplayService& Gameplay() const { return *m_Gameplay; }

    /// Ready to be fought. Nobody moves while somebody holds its pause.
    void Begin(const MatchRequest& request);
    void End(); // whoever wins
    void HurtWall(double left); // until that share of its health is left
    /// Half of a battle's time would go into painting, and into reading files again. `Begin` does it.
    void SkipWhatNobodySees();

    HeadlessGame Game;

private:
    IContext* m_Context = nullptr;
    GameplayService* m_Gameplay = nullptr;
    eng::Subscription m_Turn; // of the battle that is fought
    std::vector<eng::Assets::Loaded> m_Assets; // stay for the next battle
};

} // namespace Corvane
