#pragma once

#include "ui/screens/IWidgetProvider.h"

namespace Corvane {

/// What happens to children of a list that are more than it needs.
enum class Surplus { Hide, Destroy };

/// Keeps the children of a list as many as its data: those that are there are used again, new ones are copies
/// of the template, which may be the first child itself. Answers them in order, all shown.
template <class T>
std::vector<T*> PopulateChildWidgets(eng::Object& contentRoot, const T& original, size_t wantedCount,
    IWidgetProvider& widgets, Surplus surplus)
{
    std::vector<T*> slots;
    const std::vector<eng::Object*> children(contentRoot.children().begin(), contentRoot.children().end());
    for (eng::Object* child : children) {
        T* slot = child->isDying() ? nullptr : child->get<T>();
        if (slot && slots.size() < wantedCount) {
            child->setActive(true);
            slots.push_back(slot);
        } else if (slot && (surplus == Surplus::Hide || slot == &original)) {
            child->setActive(false); // the template is needed for the next time
        } else {
            widgets.DestroyWidget(*child);
        }
    }
    while (slots.size() < wantedCount) {
        T& slot = widgets.InstantiateWidget(original, contentRoot);
        slot.object().setActive(true);
        slots.push_back(&slot);
    }
    return slots;
}

} // namespace Corvane
