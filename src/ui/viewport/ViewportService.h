#pragma once

#include "core/Lifecycle.h"
#include "engine/base/Values.h"
#include "engine/objects/Callback.h"
#include "engine/objects/Object.h"

namespace Corvane {

/// The part of the window that the game is played in; black bars cover the rest.
struct ViewportState {
    eng::Vec2 Window{0};
    eng::Rect Pixels; // empty while nothing can be shown
    eng::Rect SafePixels; // without notches and rounded corners
    bool operator==(const ViewportState&) const = default;
};

/// Follows the window's size, and keeps the game's shape between that of a tablet and that of a slim phone.
class ViewportService final : public IInitializeWithContext {
public:
    void Initialize(IContext& context) override;
    void DeInitialize() override;

    const ViewportState& State() const { return m_State; }
    eng::Notice<const ViewportState&> Changed;
    /// Leaves a band free, in pixels: for a banner.
    void SetBottomReservation(float pixels);

private:
    eng::Task<> Follow();
    void Refresh();

    eng::Handle<eng::Object> m_Bars;
    ViewportState m_State;
    float m_BottomReservation = 0;
};

} // namespace Corvane
