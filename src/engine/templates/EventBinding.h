#pragma once

#include "engine/objects/Callback.h"
#include "engine/objects/Component.h"

namespace eng {

/// One method that a template calls when an event comes: <Button clicked="#panel.Open"/>.
struct BoundCall {
    std::string target; // id of an object; its first component with that method is called
    std::string method, argument;
    bool hasArgument = false;
};

/// "#panel.Open #sound.Play(click)": any number of calls with blanks between.
std::vector<BoundCall> parseCalls(std::string_view text);

/// Stands beside the component whose event it waits for, so that it's copied with it.
class EventBinding final : public Component, public EventHearer {
    DESCRIBED(EventBinding, Component)
    FIELD(Handle<Component>, m_source);
    FIELD(std::string, m_event);
    FIELD(Handle<Component>, m_target);
    FIELD(std::string, m_method); // none: nothing happens any more
    FIELD(int64_t, m_number) = 0;
    FIELD(std::string, m_text);

public:
    bool isFor(const Component& source, std::string_view event) const
    {
        return m_source == &source && m_event == event;
    }
    /// Throws when nothing on the target has such a method, or when it wants another argument.
    void bind(Component& source, std::string_view event, const Object& target, const BoundCall& call);
    void unbind() { m_method.clear(); }

private:
    void created() override;
    void heard() override;
};

} // namespace eng
