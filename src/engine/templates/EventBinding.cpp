/*
 * Turns the text of an event attribute into method calls and keeps each one as a component beside
 * its source. `parseCalls` splits the text, then `bind` checks one call against its target and
 * stores names rather than pointers to methods. Later `created` subscribes to the source's event,
 * and `heard` looks the method up again and calls it.
 */
#include "engine/templates/EventBinding.h"

#include "engine/data/Xml.h"

namespace eng {

std::vector<BoundCall> parseCalls(std::string_view text)
{
    std::vector<BoundCall> calls;
    // For "#panel.Select(2)" dot is 6, end 13 and closed 15: target "panel", method "Select",
    // argument "2", and the search goes on at 16. Blank text gives no calls.
    for (size_t at = text.find_first_not_of(' '); at < text.size(); at = text.find_first_not_of(' ', at)) {
        const size_t dot = text.find('.', at);
        const size_t end = std::min(text.find_first_of(" (", dot), text.size());
        if (text[at] != '#' || dot == std::string_view::npos || dot == at + 1 || end == dot + 1)
            throw Error(ErrorKind::InvalidData,
                "\"" + std::string(text) + "\" should be like #panel.Open or #panel.Select(2)");
        BoundCall& call = calls.emplace_back();
        call.target = text.substr(at + 1, dot - at - 1);
        call.method = text.substr(dot + 1, end - dot - 1);
        at = end;
        if (end == text.size() || text[end] == ' ')
            continue;
        const size_t closed = text.find(')', end);
        if (closed == std::string_view::npos)
            throw Error(ErrorKind::InvalidData, "\"" + std::string(text) + "\" lacks a )");
        call.argument = text.substr(end + 1, closed - end - 1);
        // Empty brackets count as an argument too, so a method without one refuses "()".
        call.hasArgument = true;
        at = closed + 1;
    }
    return calls;
}

void EventBinding::bind(
    Component& source, std::string_view event, const Object& target, const BoundCall& call)
{
    const Method* method = nullptr;
    // The first component with the method wins, whatever its argument; the check below doesn't go
    // on to later components.
    for (Component* component : target.components()) {
        void* part = dynamic_cast<void*>(component);
        method = typeOf(*component).findMethod(call.method, part);
        m_target = component;
        if (method)
            break;
    }
    if (!method)
        throw Error(
            ErrorKind::InvalidData, "nothing on #" + call.target + " has a bindable method " + call.method);
    if (call.hasArgument != (method->argument != Method::Argument::None))
        throw Error(ErrorKind::InvalidData,
            call.method + (call.hasArgument ? " takes no" : " needs an") + " argument");
    if (method->argument == Method::Argument::Integer)
        m_number = parseWhole(call.argument);
    m_source = &source;
    m_event = event;
    m_method = call.method;
    m_text = call.argument;
}

void EventBinding::created()
{
    void* part = dynamic_cast<void*>(m_source.get());
    // After `unbind` the name is empty and nothing is subscribed.
    if (!m_method.empty())
        typeOf(*m_source).findEvent(m_event, part)->add(part, *this);
}

void EventBinding::heard()
{
    // The target can die before the source does.
    if (!m_target)
        return;
    void* part = dynamic_cast<void*>(m_target.get());
    typeOf(*m_target).findMethod(m_method, part)->call(part, m_number, m_text);
}

} // namespace eng
