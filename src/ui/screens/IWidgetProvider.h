#pragma once

#include "engine/objects/Object.h"
#include "engine/tasks/Task.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Lets screens and widgets make more widgets while they are shown. These are started with the scene's
/// context and go through the screen's life like those of its template.
class IWidgetProvider {
public:
    /// A copy of the widget's object, started as far as it can be at once: what it loads may follow.
    template <class T> T& InstantiateWidget(const T& original, eng::Object& parent)
    {
        T& widget = eng::copy(original, &parent);
        eng::detach(RegisterAll(widget.object()));
        return widget;
    }
    template <class T> eng::Task<T*> InstantiateWidgetAsync(const T& original, eng::Object& parent)
    {
        const eng::Handle<T> widget(&eng::copy(original, &parent));
        co_await RegisterAll(widget->object());
        co_return &*widget;
    }
    /// Registers the widgets of a tree that somebody else has made.
    virtual eng::Task<> RegisterAll(eng::Object& tree) = 0;
    /// Ends all widgets of the tree in good order, then destroys it.
    virtual void DestroyWidget(eng::Object& tree) = 0;

protected:
    ~IWidgetProvider() = default;

private:
    friend class ScreenWidget;
    virtual void Forget(const ScreenWidget& widget) = 0; // it was destroyed
};

} // namespace Corvane
