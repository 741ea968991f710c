#pragma once

#include "engine/base/Log.h"
#include "settings/GuidReference.h"

#include <unordered_map>

namespace Corvane {

/// How steps and modifiers of tutorials name an element of a screen.
using TutorialItemGuidReference = GuidReference<struct TutorialItems>;

/// The elements of one kind that can be named now: those of the screen on top. They belong to it.
template <class Element> class TutorialReferences {
public:
    void Register(const TutorialItemGuidReference& id, Element& element)
    {
        if (id.IsValid() && !m_Elements.try_emplace(id, &element).second)
            eng::logError("two elements of a screen stand for the tutorial's " + id.toText()
                + "; the later one is left out");
    }
    void Unregister(const TutorialItemGuidReference& id) { m_Elements.erase(id); }
    /// Throws when it isn't there.
    Element& Get(const TutorialItemGuidReference& id) const
    {
        const auto found = m_Elements.find(id);
        if (found == m_Elements.end())
            throw eng::Error(
                eng::ErrorKind::InvalidState, "no open screen has the tutorial's " + id.toText());
        return *found->second;
    }

private:
    std::unordered_map<TutorialItemGuidReference, Element*> m_Elements;
};

} // namespace Corvane
