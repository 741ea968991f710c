#include "battle/field/ArenaSpawner.h"

#include "castle/IWallService.h"
#include "engine/tasks/Join.h"
#include "framework/IContext.h"
#include "settings/stages/StageSetting.h"

namespace Corvane {

void ArenaSpawner::Initialize(IContext& context)
{
    m_WallService = context.Services().Require<IWallService>();
}

eng::Task<> ArenaSpawner::LoadStage(StageSettingId stageId)
{
    Clear();
    const StageSetting& stage = *stageId.operator->();
    std::vector<eng::Task<>> loads;
    loads.push_back(Load(stage.ArenaTemplate, m_DummyArena));
    for (const eng::AssetAddress& art : stage.AdditionalArenaArtTemplates)
        loads.push_back(Load(art, {}));
    loads.push_back(
        Load(stage.OverrideWall ? stage.WallAsset : m_WallService->GetEquipped()->m_Template, m_DummyWall));
    return eng::all(std::move(loads));
}

eng::Task<> ArenaSpawner::Load(eng::AssetAddress address, eng::Handle<eng::Object> instead)
{
    if (address.isEmpty())
        co_return;
    const eng::Asset<eng::Object> art = co_await eng::load<eng::Object>(address, eng::life(*this));
    m_Art.push_back(&eng::copy(*art, &object()));
    if (instead)
        instead->setActive(false);
}

void ArenaSpawner::Clear()
{
    for (const eng::Handle<eng::Object>& art : std::exchange(m_Art, {}))
        if (art)
            eng::destroy(art.get());
    for (const eng::Handle<eng::Object>& dummy : {m_DummyArena, m_DummyWall})
        if (dummy)
            dummy->setActive(true);
}

} // namespace Corvane
