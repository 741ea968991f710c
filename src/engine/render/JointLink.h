#pragma once

#include "engine/objects/Component.h"

namespace eng {

class ModelRenderer;

/// Ties its object to a joint of the model on an object above. It follows the joint, as what hangs in a hand
/// does; or it leads: then the joint turns, grows and vanishes with the object, so that game code can aim by
/// turning it.
class JointLink final : public Component {
    DESCRIBED(JointLink, Component)
    FIELD(std::string, m_joint, storedAs("joint"));
    FIELD(bool, m_leads, storedAs("leads")) = false;

public:
    const std::string& joint() const { return m_joint; }
    bool leads() const { return m_leads; }
    void tie(std::string_view joint, bool leads);

protected:
    void enabled() override;
    void disabled() override;
    void lateUpdate() override;

private:
    ModelRenderer* model() const { return object().above<ModelRenderer>(); }
};

} // namespace eng
