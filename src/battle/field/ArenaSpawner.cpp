/*
 * Builds the battlefield of a stage from copies of assets, and loads just the parts whose address
 * differs from what stands there. LoadStage needs the arena first, because castle and wall hang
 * below its dummies. Each part pairs a copy with its template, and one without a copy has an empty
 * address. Clear cancels what still loads and destroys the parts.
 */
#include "battle/field/ArenaSpawner.h"

#include "battle/agents/wall/WallDefendedBase.h"
#include "battle/run/spawning/UnitSpawnService.h"
#include "castle/ICastleSkinService.h"
#include "castle/IWallService.h"
#include "castle/campaign/StageSetting.h"
#include "castle/wall/CastleSkinSetting.h"
#include "framework/IContext.h"

namespace Corvane {

eng::Task<> ArenaSpawner::GoDark(const StageSettingId& next) const
{
    // Needs a loaded arena, since its copy is read without a check.
    eng::TweenPlayer* light = m_CurrentArena.Copy->get<Arena>()->m_Light.get();
    if (!light || m_CurrentArena.Address() == next->ArenaTemplate.text())
        return eng::finished();
    // The tween that brings the arena out of the dark runs backwards, and the returned task ends
    // with it.
    light->tween().playBackwards();
    return light->tween().ended();
}

eng::Task<> ArenaSpawner::LoadStage(StageSettingId stage)
{
    co_await LoadArena(stage);
    const eng::Task<> castle = LoadCastle(stage), wall = LoadWall(stage); // beside each other
    co_await castle;
    co_await wall;
}

eng::Task<> ArenaSpawner::Load(Part& part, eng::AssetAddress address, eng::Handle<eng::Object> parent)
{
    // The old copy is gone while the new one loads; LoadArena and LoadWall avoid that gap by
    // loading into a part of their own.
    Clear(part);
    // Taken before the wait, as Clear puts a new source into m_Loading; a token fetched afterwards
    // would know nothing of the cancelling.
    const eng::CancelToken loading = m_Loading.token();
    part.Template = eng::load<eng::Object>(address, loading);
    const eng::Asset<eng::Object> loaded = co_await eng::Asset<eng::Object>(part.Template);
    // Without this, a load that finishes in spite of the cancelling would put its copy on a field
    // already cleared.
    loading.throwIfCancelled();
    part.Copy = &eng::copy(*loaded, parent.get());
}

void ArenaSpawner::Move(const Part& part, eng::Handle<eng::Object> parent)
{
    // Keeps the local place, so that the part stands to the new dummy as it stood to the old one.
    if (part.Copy)
        part.Copy->setParent(parent.get(), eng::KeepPlace::Local);
}

void ArenaSpawner::Clear(Part& part)
{
    eng::destroy(std::exchange(part.Copy, nullptr));
    part.Template = {};
}

eng::Task<> ArenaSpawner::LoadArena(StageSettingId stage)
{
    if (m_CurrentArena.Address() != stage->ArenaTemplate.text()) {
        Part next;
        co_await Load(next, stage->ArenaTemplate, m_ArenaDummy);
        const Arena& arena = *next.Copy->get<Arena>();
        // In the middle of a run the wall stays as broken as it is.
        Move(m_Castle, arena.m_CastleDummy);
        Move(m_Wall, arena.m_WallDummy);
        // After the swap next holds the old arena. Castle and wall had to move out before it is
        // destroyed, because they were its children.
        std::swap(m_CurrentArena, next);
        Clear(next);
        m_Context->Service<UnitSpawnService>().SetPositions(
            *arena.m_MainWeaponRoot, arena.m_SupportUnitPosition);
    }
    const std::vector<eng::AssetAddress>& art = stage->AdditionalArenaArtTemplates;
    // From three pieces to one, the second and third are cleared here, because resize alone would
    // drop the parts without destroying their copies.
    for (size_t i = art.size(); i < m_AdditionalArenaArt.size(); ++i)
        Clear(m_AdditionalArenaArt[i]);
    m_AdditionalArenaArt.resize(art.size());
    // Compared place by place, so the same art in another order is loaded again.
    for (size_t i = 0; i < art.size(); ++i)
        if (m_AdditionalArenaArt[i].Address() != art[i].text())
            co_await Load(m_AdditionalArenaArt[i], art[i], m_ArenaDummy);
}

eng::Task<> ArenaSpawner::LoadCastle(StageSettingId stage)
{
    auto* castles = m_Context->Services().Get<ICastleSkinService>();
    const CastleSkinSettingsId skin = castles ? castles->GetEquipped() : CastleSkinSettingsId();
    // The castle also goes when there is no skin service or nothing is equipped.
    if (!stage->LoadCastle || skin.IsEmpty()) {
        Clear(m_Castle);
        co_return;
    }
    // With the same skin nothing is left to do, as LoadArena has already moved the castle to a new
    // arena.
    if (m_Castle.Address() != skin->m_Template.text())
        co_await Load(m_Castle, skin->m_Template, m_CurrentArena.Copy->get<Arena>()->m_CastleDummy);
}

eng::Task<> ArenaSpawner::LoadWall(StageSettingId stage)
{
    const eng::AssetAddress address = stage->OverrideWall
        ? stage->WallAsset
        : m_Context->Service<IWallService>().GetEquipped()->m_Template;
    Part last;
    if (m_Wall.Address() != address.text()) {
        co_await Load(last, address, m_CurrentArena.Copy->get<Arena>()->m_WallDummy);
        std::swap(m_Wall, last);
    }
    // Done even if the wall stays the same; last is empty then, and clearing it changes nothing.
    m_Context->Service<WallDefendedBase>().SetBody(m_Wall.Copy->get<WallDefendedBaseData>());
    Clear(last); // only now: what stood on it has moved
}

void ArenaSpawner::Clear()
{
    // A fresh source takes the place of the cancelled one, so later loads aren't cancelled from
    // the start.
    std::exchange(m_Loading, {}).cancel();
    Clear(m_Castle);
    Clear(m_Wall);
    for (Part& art : m_AdditionalArenaArt)
        Clear(art);
    m_AdditionalArenaArt.clear();
    // The arena goes last, after the parts that hang below it.
    Clear(m_CurrentArena);
}

} // namespace Corvane
