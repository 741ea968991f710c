/*
 * Puts the models of the player's leader, wall and heroes on renderers that the stage already has.
 * The three tasks are independent of each other and may run at once, since each sets its own
 * renderers. Each loads templates for the life of this component and takes the model from a
 * renderer below them, even an inactive one. Until a load is done, the stage shows what it was
 * built with.
 */
#pragma once

#include "cards/CharacterSetting.h"
#include "cards/ICharacterService.h"
#include "castle/IWallService.h"
#include "engine/assets/Asset.h"
#include "engine/render/ModelRenderer.h"
#include "engine/tasks/Task.h"
#include "framework/IContext.h"

#include <algorithm>

namespace Corvane {

/// Whom the player meets on a stage: the one who leads now, and after a battle heroes who fought in it, on
/// the player's own wall.
class StageHeroes final : public eng::Component {
    DESCRIBED(StageHeroes, eng::Component)
    FIELD(eng::Handle<eng::ModelRenderer>, m_Leader);
    FIELD(std::vector<eng::Handle<eng::ModelRenderer>>, m_Heroes);
    FIELD(std::vector<eng::Handle<eng::ModelRenderer>>, m_Wall); // its parts, all alike

public:
    eng::Task<> ShowLeader(const IContext& context)
    {
        const CharacterSettingId leader = context.Service<ICharacterService>().GetEquippedCharacter();
        const auto visual = co_await eng::load<eng::Object>(leader->m_Template, eng::life(*this));
        m_Leader->setModel(visual->below<eng::ModelRenderer>(eng::Inactive::Include)->shareModel());
    }

    eng::Task<> ShowWall(const IContext& context)
    {
        // Stages without wall parts skip the load altogether.
        if (m_Wall.empty())
            co_return;
        const WallSkinSettingsId skin = context.Service<IWallService>().GetEquipped();
        const auto wall = co_await eng::load<eng::Object>(skin->m_Template, eng::life(*this));
        const auto whole = wall->below<eng::ModelRenderer>(eng::Inactive::Include)->shareModel();
        for (const eng::Handle<eng::ModelRenderer>& part : m_Wall)
            part->setModel(whole);
    }

    eng::Task<> ShowHeroes(std::vector<eng::AssetAddress> fighters)
    {
        const eng::CancelToken life = eng::life(*this);
        std::vector<std::shared_ptr<eng::Model>> models;
        // Loaded one after the other, so the models keep the order of the fighters. A template
        // without a renderer is passed over.
        for (const eng::AssetAddress& fighter : fighters) {
            const auto visual = co_await eng::load<eng::Object>(fighter, life);
            if (const auto* body = visual->below<eng::ModelRenderer>(eng::Inactive::Include))
                models.push_back(body->shareModel());
        }
        // Cut to the number of places first, so a fighter beyond them can't claim one.
        models.resize(std::min(models.size(), m_Heroes.size()));
        std::vector<eng::ModelRenderer*> free;
        // A place that already shows one of the fighters keeps him, and he leaves the list. If the
        // places show A and B and the fighters are B and C, B stays, and A's place is free for C.
        for (const eng::Handle<eng::ModelRenderer>& hero : m_Heroes)
            if (std::erase(models, hero->shareModel()) == 0)
                free.push_back(hero.get());
        // The remaining fighters fill the free places in order, and places left over are hidden.
        // Without fighters that is every place.
        for (size_t i = 0; i < free.size(); ++i)
            if (i < models.size())
                free[i]->setModel(models[i]);
            else
                free[i]->object().setActive(false);
    }
};

} // namespace Corvane
