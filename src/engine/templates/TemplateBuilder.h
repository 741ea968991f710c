#pragma once

#include "engine/templates/TemplateIds.h"
#include "engine/templates/TemplateText.h"

#include <set>

namespace eng {

/// Makes the objects that a file describes:
///
///     <object name="Wolf" layer="Enemies">
///       <SimpleEnemy m_Visual="#body"/>
///       <object id="body" position="0 0.5 0"/>
///       <use template="templates/kit/Button" id="bite"> <object id="label"> <Label text="Bite"/> </object>
///       </use>
///     </object>
///
/// Elements are objects, or components by their class; attributes are fields. Lists and records are elements
/// of the field's name. Events take the methods that they call: clicked="#panel.Open #tabs.Select(2)". Within
/// <use>, elements change what the other template has, and add what it hasn't.
class TemplateBuilder {
public:
    TemplateBuilder(const TemplateText& text, AssetFile& file)
        : m_text(text)
        , m_file(file)
    {
    }

    /// A tree that sleeps, with all references set; of a scene, below an object that stands for it. What it
    /// shows is entered as needs of the file. Throws all mistakes together.
    std::unique_ptr<Object> build(const XmlPlace& place);
    std::shared_ptr<const TemplateIds> ids() const { return m_ids; } // of the last tree

    /// Sees every text and id that templates set from now on, and answers what is wrong with it, or nothing.
    using Check
        = std::function<std::string(const TextValue& type, std::string_view name, const std::string&)>;
    /// And every component that stands, with all that its template sets.
    using ComponentCheck = std::function<std::string(const Component&)>;
    static void setCheck(Check texts, ComponentCheck components)
    {
        s_check = std::move(texts);
        s_componentCheck = std::move(components);
    }

private:
    /// A reference that waits until all objects stand.
    struct Open {
        XmlPlace place;
        const ReferenceValue& type;
        void* handle;
        std::string id;
    };
    /// Events that call methods, also once all objects stand.
    struct Bound {
        XmlPlace place;
        Component& source;
        std::string event, calls;
    };
    struct Changed {
        Component* component;
        XmlPlace place;
    };
    struct Named {
        const Object* object;
        std::string id;
        std::shared_ptr<const TemplateIds> inner;
    };

    /// Around an element: the copies of templates that it lies in, whose objects it may change by their ids.
    struct Scope {
        std::shared_ptr<const TemplateIds> ids;
        Object& root;
        const Scope* outer;
    };
    struct Found {
        Object* object = nullptr;
        std::shared_ptr<const TemplateIds> inner;
    };

    /// Goes on after a mistake, so that all of a file are told at once.
    template <class Call> void note(Call&& call)
    {
        try {
            call();
        } catch (const Error& error) {
            m_mistakes += (m_mistakes.empty() ? "" : "\n") + std::string(error.what());
        }
    }

    void fill(const XmlPlace& place, Object& object, const Scope* scope);
    void setOwn(const XmlPlace& place, Object& object);
    void setReference(const Open& open, Object& root) const;
    void bind(const Bound& bound, Object& root) const;
    void setPlace(const XmlPlace& place, Object& object);
    void setChild(const XmlPlace& place, Object& parent, const Scope* scope);
    static Found find(const std::string& id, const Object& parent, const Scope* scope);
    enum class Present {
        JustMade, // other components brought them along: they are set, not added again
        Copied, // from a used template: a <Button> there may be a special one
    };
    void setComponent(const XmlPlace& place, Object& object, Present present);
    void setField(
        const XmlPlace& place, const Type& type, void* object, std::string_view name, std::string_view value);
    void setFields(const XmlPlace& place, const Type& type, void* object);
    void setText(const XmlPlace& place, const ValueType& type, void* value, std::string_view name,
        std::string_view text);
    void setElement(const XmlPlace& place, const ValueType& type, void* value);
    void needAssets(const ValueType& type, void* value);

    static inline Check s_check;
    static inline ComponentCheck s_componentCheck;
    const TemplateText& m_text;
    AssetFile& m_file;
    std::string m_mistakes; // one a line
    std::vector<Open> m_open;
    std::vector<Bound> m_bound;
    std::vector<Named> m_named;
    std::vector<Changed> m_changed;
    std::set<const Object*> m_changedObjects; // of used templates
    std::shared_ptr<TemplateIds> m_ids;
};

} // namespace eng
