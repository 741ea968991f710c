#include "device/debug/DebugScreen.h"

#include "engine/objects/Scene.h"

#include <algorithm>

namespace Corvane {

DebugNode PagesOf(const std::vector<DebugCommand>& commands)
{
    DebugNode root{"Commands", "", {}};
    for (const DebugCommand& command : commands) {
        const size_t example = command.Help.find(": " + command.Name + " ");
        if (example == std::string::npos)
            root.Children.push_back({command.Name, command.Name, {}});
        else
            root.Children.push_back({command.Name + " ...", "",
                {{command.Name, command.Name, {}},
                    {command.Help.substr(example + 2), command.Help.substr(example + 2), {}}}});
    }
    std::ranges::sort(root.Children, {}, &DebugNode::Name);
    return root;
}

void KeyActionButton::SetNode(const DebugNode& node, std::function<void(const DebugNode&)> onTap)
{
    m_Node = &node;
    m_OnTap = std::move(onTap);
    m_Text->setRawText(node.Name);
    eng::Button& button = *get<eng::Button>();
    button.clicked.clear();
    button.clicked.add({this, &KeyActionButton::Tap});
}

void DebugScreen::Show(const std::vector<DebugCommand>& commands, std::function<void(const std::string&)> run)
{
    m_Run = std::move(run);
    m_Root = PagesOf(commands);
    m_Way = {&m_Root};
    m_Back->clicked.clear();
    m_Back->clicked.add({this, &DebugScreen::NavigateBack});
    ShowNode();
}

void DebugScreen::NavigateBack()
{
    if (m_Way.size() > 1)
        m_Way.pop_back();
    ShowNode();
}

void DebugScreen::Tapped(const DebugNode& node)
{
    if (!node.Line.empty())
        return m_Run(node.Line);
    m_Way.push_back(&node);
    ShowNode();
}

void DebugScreen::ShowNode()
{
    std::string path;
    for (const DebugNode* node : m_Way)
        path += (path.empty() ? "" : " / ") + node->Name;
    m_Path->setRawText(path);
    m_Back->object().setActive(m_Way.size() > 1);
    const std::vector<DebugNode>& nodes = m_Way.back()->Children;
    std::vector<KeyActionButton*> buttons;
    m_Content->below(buttons, eng::Inactive::Include);
    while (buttons.size() < nodes.size())
        buttons.push_back(&eng::copy(*m_ButtonTemplate, m_Content.get()));
    for (size_t i = 0; i < buttons.size(); ++i) {
        buttons[i]->object().setActive(i < nodes.size());
        if (i < nodes.size())
            buttons[i]->SetNode(nodes[i], [this](const DebugNode& node) { Tapped(node); });
    }
}

} // namespace Corvane
