#pragma once

#include "engine/assets/Asset.h"
#include "engine/tasks/Task.h"

namespace Corvane {

/// Shows a template, model or scene by itself: elements in a canvas, all else on the field.
class Viewer {
public:
    /// An address ("templates/kit/Button"), the end of one ("Button") or a file ("data/models/wolf.json").
    explicit Viewer(std::string name);

    /// From its files as they are now. What is wrong with them is shown instead.
    eng::Task<> Show();
    bool HasFailed() const { return m_HasFailed; }

private:
    eng::Task<> Load();
    eng::Task<> LoadTemplate();
    eng::Task<> LoadModel();

    std::string m_Address;
    bool m_HasFailed = false;
};

} // namespace Corvane
