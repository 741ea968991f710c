#pragma once

#include "battle/agents/units/SupportUnitPosition.h"
#include "castle/CastleIds.h"
#include "core/Lifecycle.h"
#include "engine/assets/Asset.h"
#include "engine/motion/TweenPlayer.h"

namespace Corvane {

/// The art of a stage, with the places where everybody stands in it.
class Arena final : public eng::Component {
    DESCRIBED(Arena, eng::Component)
public:
    FIELD(eng::Handle<eng::Object>, m_MainWeaponRoot);
    FIELD(std::vector<eng::Handle<SupportUnitPosition>>, m_SupportUnitPosition); // heroes take the last first
    FIELD(eng::Handle<eng::Object>, m_CastleDummy);
    FIELD(eng::Handle<eng::Object>, m_WallDummy);
    FIELD(bool, m_IsUnderground) = false; // no evening comes there
    FIELD(eng::Handle<eng::TweenPlayer>, m_Light); // brings it out of the dark; mostly none
};

/// Builds the battlefield of a stage: its arena, with the castle and the wall that the player has.
class ArenaSpawner final : public eng::Component, public IInitializeWithContext {
    DESCRIBED(ArenaSpawner, eng::Component)
    FIELD(eng::Handle<eng::Object>, m_ArenaDummy); // below which the arena comes

public:
    void Initialize(IContext& context) override { m_Context = &context; }
    void DeInitialize() override { Clear(); }

    /// Before that stage, if it has another arena.
    eng::Task<> GoDark(const StageSettingId& next) const;
    /// What is there already and still right, stays.
    eng::Task<> LoadStage(StageSettingId stage);
    void Clear();

private:
    /// A copy of an asset, with the asset that it came from.
    struct Part {
        eng::Asset<eng::Object> Template;
        eng::Handle<eng::Object> Copy;
        std::string Address() const { return Copy ? Template.address() : ""; }
    };
    eng::Task<> Load(Part& part, eng::AssetAddress address, eng::Handle<eng::Object> parent);
    static void Move(const Part& part, eng::Handle<eng::Object> parent);
    static void Clear(Part& part);
    eng::Task<> LoadArena(StageSettingId stage);
    eng::Task<> LoadCastle(StageSettingId stage);
    eng::Task<> LoadWall(StageSettingId stage);

    IContext* m_Context = nullptr;
    Part m_CurrentArena, m_Castle, m_Wall;
    std::vector<Part> m_AdditionalArenaArt;
    eng::CancelSource m_Loading; // ends what still loads when the field is cleared
};

} // namespace Corvane
