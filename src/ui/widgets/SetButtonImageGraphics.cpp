#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

ENUMERATION(ObjectItemState, KeepOldState, Enable, Disable)

/// What becomes of one button, and of one picture. Either may be none.
struct SelectedGraphics {
    DESCRIBED(SelectedGraphics)
    FIELD(eng::Handle<eng::Button>, Button);
    FIELD(ObjectItemState, ButtonState) = ObjectItemState::KeepOldState;
    FIELD(eng::Handle<eng::Image>, Image);
    FIELD(ObjectItemState, ImageState) = ObjectItemState::KeepOldState;
    FIELD(bool, OverrideImageColor) = false;
    FIELD(eng::Colour, ImageColor);
    FIELD(bool, OverrideImageSprite) = false;
    FIELD(eng::AssetRef<eng::Sprite>, ImageSprite);
};

/// Each time its screen is about to show, buttons and pictures of it get the look and state that it names.
class SetButtonImageGraphics final : public ScreenWidget {
    DESCRIBED(SetButtonImageGraphics, ScreenWidget)
    FIELD(std::vector<SelectedGraphics>, m_SelectedGraphics);

    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        for (const SelectedGraphics& one : m_SelectedGraphics) {
            Put(one.Button.get(), one.ButtonState);
            Put(one.Image.get(), one.ImageState);
            if (one.Image && one.OverrideImageColor)
                one.Image->setColour(one.ImageColor);
            if (one.Image && one.OverrideImageSprite)
                one.Image->setSprite(one.ImageSprite);
        }
        return eng::finished();
    }
    static void Put(eng::Component* component, ObjectItemState state)
    {
        if (component && state != ObjectItemState::KeepOldState)
            component->setEnabled(state == ObjectItemState::Enable);
    }
};

} // namespace Corvane
