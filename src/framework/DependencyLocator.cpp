/*
 * Keeps registered objects in order, with one cached answer for each type asked for so far. Find,
 * in the header, creates an answer and its cast on the first look-up; Register, Unregister and
 * UnregisterAll then keep the existing answers in step.
 */
#include "framework/DependencyLocator.h"

#include "engine/base/Error.h"
#include "engine/objects/Component.h"

namespace Corvane {

void DependencyLocator::Register(Locatable& object)
{
    m_Objects.push_back(&object);
    for (auto& [key, answer] : m_Answers)
        if (void* fitting = answer.cast(object))
            answer.found.push_back(fitting);
}

void DependencyLocator::Unregister(const Locatable& object)
{
    std::erase(m_Objects, &object);
    // The answers hold pointers already cast to their type, which may differ from the object's own
    // address, so they are rebuilt instead of searched.
    for (auto& [key, answer] : m_Answers) {
        answer.found.clear();
        Fill(answer);
    }
}

void DependencyLocator::UnregisterAll()
{
    m_Objects.clear();
    for (auto& [key, answer] : m_Answers)
        answer.found.clear();
}

std::vector<Locatable*> DependencyLocator::GetAllBase() const
{
    std::vector<Locatable*> plain;
    for (Locatable* object : m_Objects)
        if (!dynamic_cast<const eng::Component*>(object))
            plain.push_back(object);
    return plain;
}

void DependencyLocator::Fill(Answer& answer) const
{
    for (Locatable* object : m_Objects)
        if (void* fitting = answer.cast(*object))
            answer.found.push_back(fitting);
}

void DependencyLocator::ThrowMissing(const std::type_info& type)
{
    throw eng::Error(eng::ErrorKind::InvalidState, "no " + eng::className(type) + " is registered");
}

} // namespace Corvane
