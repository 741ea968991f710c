#pragma once

#include "device/IDebugService.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"

#include <vector>

namespace Corvane {

/// A button of a page, and where it leads.
struct DebugNode {
    std::string Name;
    std::string Line; // for the console; empty: the button opens a page
    std::vector<DebugNode> Children; // of that page
};
/// A button for each command. One that wants more than its name opens a page with the example from its help.
DebugNode PagesOf(const std::vector<DebugCommand>& commands);

/// One button of the page.
class KeyActionButton final : public eng::Component {
    DESCRIBED(KeyActionButton, eng::Component)
    FIELD(eng::Handle<eng::Label>, m_Text);

public:
    void SetNode(const DebugNode& node, std::function<void(const DebugNode&)> onTap);

private:
    void Tap() { m_OnTap(*m_Node); }
    const DebugNode* m_Node = nullptr;
    std::function<void(const DebugNode&)> m_OnTap;
};

/// The console's commands as pages of buttons, for devices without a keyboard.
class DebugScreen final : public eng::Component {
    DESCRIBED(DebugScreen, eng::Component)
    FIELD(eng::Handle<eng::Button>, m_Back);
    FIELD(eng::Handle<eng::Label>, m_Path);
    FIELD(eng::Handle<eng::Object>, m_Content);
    FIELD(eng::Handle<KeyActionButton>, m_ButtonTemplate); // the first child of the content

public:
    void Show(const std::vector<DebugCommand>& commands, std::function<void(const std::string&)> run);

private:
    void NavigateBack();
    void ShowNode();
    void Tapped(const DebugNode& node);

    DebugNode m_Root;
    std::vector<const DebugNode*> m_Way; // from the first page to the one that is shown
    std::function<void(const std::string&)> m_Run;
};

} // namespace Corvane
