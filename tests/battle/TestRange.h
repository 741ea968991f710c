#pragma once

#include "abilities/attributes/ItemAttribute.h"
#include "battle/agents/AgentService.h"
#include "play/Player.h"

namespace Corvane {

/// The game's battlefield with its own data, but without a run: whoever stands there was put there.
class TestRange {
public:
    TestRange();
    ~TestRange();

    void SpawnUnit(const char* name, eng::Vec3 position); // by its settings below Items/Units
    void SpawnEnemy(const char* name, eng::Vec3 position); // below Enemies setting/Classes
    void Advance(double seconds);
    template <class T> T& Service() const { return m_Scene->Service<T>(); }

    Player Game;

private:
    AttributeAgentSetting m_WallAttributes;
    IContext* m_Scene = nullptr;
};

} // namespace Corvane
