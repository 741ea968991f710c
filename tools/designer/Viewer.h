#pragma once

#include "engine/assets/Asset.h"
#include "engine/tasks/Task.h"

namespace Corvane {

/// Shows a template, model or scene by itself: elements in a canvas, all else on the field.
class Viewer {
public:
    /// An address ("templates/kit/Button"), the end of one ("Button") or a file ("data/models/wolf.json").
    /// With a state of its animator, that one plays again and again, and its seconds are told.
    explicit Viewer(std::string name, std::string state = "");

    /// From its files as they are now. What is wrong with them is shown instead.
    eng::Task<> Show();
    bool HasFailed() const { return m_HasFailed; }

private:
    eng::Task<> Load();
    eng::Task<> LoadTemplate();
    eng::Task<> LoadModel();
    void PlayState(eng::Object& shown) const; // if one is wanted

    std::string m_Address, m_State;
    bool m_HasFailed = false;
};

} // namespace Corvane
