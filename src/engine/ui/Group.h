#pragma once

#include "engine/objects/Object.h"

namespace eng {

/// Rules over everything below its object.
class Group final : public Component {
    DESCRIBED(Group, Component)
    FIELD(float, m_alpha, storedAs("alpha")) = 1; // multiplied down the tree
    FIELD(bool, m_interactable, storedAs("interactable")) = true;
    FIELD(bool, m_takesPointers, storedAs("takesPointers")) = true;

public:
    float alpha() const { return m_alpha; }
    void setAlpha(float alpha);
    bool isInteractable() const { return m_interactable; }
    void setInteractable(bool interactable); // controls below show it at once
    bool takesPointers() const { return m_takesPointers; }
    void setTakesPointers(bool takes);

    void afterReading() { changed(); }

private:
    void attached() override;
    void enabled() override { changed(); }
    void disabled() override { changed(); }
    void changed();
};

} // namespace eng
