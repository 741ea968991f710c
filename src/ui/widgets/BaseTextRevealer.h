#pragma once

#include "ui/screens/ScreenWidget.h"

#include <vector>

namespace Corvane {

/// A text that comes bit by bit. A tap completes it before it does anything else.
class BaseTextRevealer : public ScreenWidget {
    DESCRIBED(BaseTextRevealer, ScreenWidget)
public:
    virtual bool IsRevealing() const = 0;
    virtual void Play() = 0; // from the beginning
    virtual void RevealAll() = 0;

    /// Answers whether one of them still had to be completed.
    static bool Complete(const std::vector<eng::Handle<BaseTextRevealer>>& revealers)
    {
        bool wasRevealing = false;
        for (const eng::Handle<BaseTextRevealer>& revealer : revealers)
            if (revealer && revealer->IsRevealing()) {
                revealer->RevealAll();
                wasRevealing = true;
            }
        return wasRevealing;
    }
};

} // namespace Corvane
