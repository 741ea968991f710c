#pragma once

namespace eng {
class Group;
class Rectangle;
}

namespace Corvane {

/// A button of a screen that a tutorial can show and press. These throw while there is none.
class IButtonReference {
public:
    virtual void ButtonClick() = 0; // as if the player had tapped it
    virtual void SetInteractable(bool interactable) = 0;
    virtual eng::Rectangle& GetTransform() const = 0; // what is highlighted
    virtual eng::Group* GetCanvasGroup() const = 0; // fades it; may be none

protected:
    ~IButtonReference() = default;
};

} // namespace Corvane
