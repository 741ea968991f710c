/*
 * Carries placement between an object and a joint of the model above it, anew at every lateUpdate.
 * A leading link gives the joint its object's local rotation and scale and takes only the position
 * back; a following one takes position and direction from the joint. Without a model or a valid
 * joint the object stays as it is.
 */
#include "engine/render/JointLink.h"

#include "engine/render/ModelRenderer.h"

namespace eng {

void JointLink::tie(std::string_view joint, bool leads)
{
    m_joint = joint;
    m_leads = leads;
    lateUpdate();
}

void JointLink::enabled()
{
    if (ModelRenderer* renderer = m_leads ? model() : nullptr)
        renderer->showJoint(renderer->joint(m_joint), true);
    lateUpdate();
}

void JointLink::disabled()
{
    if (ModelRenderer* renderer = m_leads ? model() : nullptr)
        renderer->showJoint(renderer->joint(m_joint), false);
}

void JointLink::lateUpdate()
{
    ModelRenderer* renderer = model();
    const int joint = renderer ? renderer->joint(m_joint) : -1;
    if (joint < 0)
        return;
    if (m_leads) {
        renderer->turnJoint(joint, object().localRotation());
        renderer->scaleJoint(joint, object().localScale());
        return object().setPosition(renderer->jointPosition(joint));
    }
    const Mat4 place = renderer->jointMatrix(joint);
    object().setPosition(Vec3(place[3]));
    // Column 2 is forward and column 1 up; if either is zero, the object keeps its last rotation.
    if (place[2] != Vec4(0) && place[1] != Vec4(0)) // hidden ones have no direction
        object().setRotation(look(Vec3(place[2]), Vec3(place[1])));
}

} // namespace eng
