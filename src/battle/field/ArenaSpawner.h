#pragma once

#include "core/Lifecycle.h"
#include "engine/assets/Asset.h"
#include "engine/objects/Component.h"
#include "settings/SettingIds.h"

namespace Corvane {

class IWallService;

/// Shows where a run takes place: the land of its stage, and the wall as the player has it.
class ArenaSpawner final : public eng::Component, public IInitializeWithContext {
    DESCRIBED(ArenaSpawner, eng::Component)
    FIELD(eng::Handle<eng::Object>, m_DummyArena); // shown for stages without a land of their own
    FIELD(eng::Handle<eng::Object>, m_DummyWall);

public:
    void Initialize(IContext& context) override;
    /// In place of what was shown before. It stays until the scene closes: the result is shown over it.
    eng::Task<> LoadStage(StageSettingId stageId);

private:
    void Clear();
    eng::Task<> Load(eng::AssetAddress address, eng::Handle<eng::Object> instead);

    IWallService* m_WallService = nullptr;
    std::vector<eng::Handle<eng::Object>> m_Art;
};

} // namespace Corvane
