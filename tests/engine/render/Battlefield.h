#pragma once

#include "engine/render/Model.h"

#include <map>
#include <memory>
#include <string>

namespace eng {
class Camera;
class ModelRenderer;
}

/// A fight on the fields: what the pictures and measurements of the renderer show.
class Battlefield {
public:
    struct Look {
        float yaw = 0, scale = 1, height = 0;
        const char* clip = nullptr;
        float time = 0; // as a share of the clip
        const char* recolour = nullptr; // as a model file says it
        eng::Colour hit{0, 0, 0, 0};
        float outline = 1;
    };

    Battlefield();

    eng::ModelRenderer& add(const std::string& model, eng::Vec2 place, const Look& look);
    eng::Camera& camera() const { return *m_camera; }

private:
    std::shared_ptr<eng::Model> model(const std::string& name, const char* recolour);
    void addGround();
    void addTrees();
    void addPlants();
    void addCastle();
    void addEnemies();
    void addShots();
    void addEffects();

    eng::Camera* m_camera;
    eng::Vec3 m_bossHeart{0};
    std::map<std::string, std::shared_ptr<eng::Model>> m_models;
};
