#include "engine/ui/Button.h"
#include "engine/ui/Canvases.h"
#include "engine/ui/Tweens.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Shows the first line of its items, and all of them once the player has unfolded it.
class ResizablePanelWidget final : public ScreenWidget {
    DESCRIBED(ResizablePanelWidget, ScreenWidget)
    FIELD(eng::Handle<eng::Object>, m_FoldoutButtonGroup); // only there when items are hidden otherwise
    FIELD(eng::Handle<eng::Rectangle>, m_ResizablePanel);
    FIELD(eng::Handle<eng::ScrollView>, m_ScrollRect); // may be none
    FIELD(eng::Handle<eng::Object>, m_ItemsContent);
    FIELD(eng::Vec2, m_BaseSize) = eng::Vec2(130); // of items that have no size yet
    FIELD(eng::Vec2, m_Spacing) = eng::Vec2(0); // behind each item
    FIELD(eng::Handle<eng::Object>, m_ArrowUp); // while it's unfolded
    FIELD(eng::Handle<eng::Object>, m_ArrowDown);
    FIELD(bool, m_PrimaryAxisHorizontal) = true; // false: it is always unfolded
    FIELD(bool, m_DisableScrollOnCollapse) = false;
    FIELD(bool, m_KeepsWidth) = false; // only its height follows the items
    FIELD(int, m_VisibleItemsHorizontal) = 1;
    FIELD(int, m_VisibleRowsVertical) = 1; // at most, unfolded
    bool m_IsPanelExpanded = false;
    int m_Items = -1; // that it was made for

    void created() override
    {
        if (auto* button = m_FoldoutButtonGroup->below<eng::Button>(eng::Inactive::Include))
            button->clicked.add({this, &ResizablePanelWidget::TogglePanel});
    }
    eng::Task<> OnSetupBeforeShow(const DependencyLocator&) override
    {
        m_IsPanelExpanded = false;
        return eng::finished();
    }
    void OnShow(bool) override { UpdatePanelState(); }
    void OnUpdate(float, bool) override
    {
        if (CountItems() != m_Items)
            UpdatePanelState();
    }
    void TogglePanel()
    {
        m_IsPanelExpanded = !m_IsPanelExpanded;
        UpdatePanelState();
        if (m_IsPanelExpanded)
            BringIntoView();
    }
    /// In the list that it stands in, if any: its beginning counts more than its end.
    void BringIntoView() const
    {
        constexpr double Seconds = 0.25;
        auto* list = object().above<eng::ScrollView>();
        if (!list)
            return;
        eng::Canvases::current().layoutNow(list->content());
        const eng::Rectangle& view = list->viewport();
        const auto heightInView = [&](float height) {
            return view.object().toLocal(m_ResizablePanel->object().toWorld({0, height, 0})).y;
        };
        const float below = view.area().y - heightInView(m_ResizablePanel->area().y);
        const float spare = view.area().top() - heightInView(m_ResizablePanel->area().top());
        const float way = std::min(below, spare), hidden = list->content()->size().y - view.size().y;
        if (way <= 0 || hidden <= 0)
            return;
        const eng::Vec2 place = list->normalisedPosition();
        list->stop();
        eng::tween::kill(*list);
        eng::tween::scroll(*list, {place.x, std::max(place.y - way / hidden, 0.f)}, Seconds)
            .ease(eng::Ease::OutCubic)
            .on(eng::Clock::Real);
    }

    int CountItems() const
    {
        return m_ItemsContent->isActive()
            ? static_cast<int>(std::ranges::count_if(m_ItemsContent->children(), &eng::Object::isOn))
            : 0;
    }
    eng::Vec2 ItemSize() const
    {
        const auto first = std::ranges::find_if(m_ItemsContent->children(), &eng::Object::isOn);
        const eng::Vec2 size = eng::Rectangle::require(**first).size();
        return (size == eng::Vec2(0) ? m_BaseSize : size) + m_Spacing;
    }

    void UpdatePanelState()
    {
        m_Items = CountItems();
        const bool isOpen = m_IsPanelExpanded || !m_PrimaryAxisHorizontal;
        const int columns = std::max(m_VisibleItemsHorizontal, 1);
        const int rows = std::min((m_Items + columns - 1) / columns, isOpen ? m_VisibleRowsVertical : 1);
        const eng::Vec2 size
            = m_Items == 0 ? eng::Vec2(0) : ItemSize() * eng::Vec2(std::min(m_Items, columns), rows);
        if (!m_KeepsWidth)
            m_ResizablePanel->setSize(eng::Axis::Horizontal, size.x);
        m_ResizablePanel->setSize(eng::Axis::Vertical, size.y);
        m_ArrowUp->setActive(isOpen);
        m_ArrowDown->setActive(!isOpen);
        m_FoldoutButtonGroup->setActive(
            m_Items > (m_PrimaryAxisHorizontal ? m_VisibleItemsHorizontal : m_VisibleRowsVertical));
        if (!m_ScrollRect)
            return;
        if (!isOpen)
            m_ScrollRect->setNormalisedPosition({0, 1});
        if (m_DisableScrollOnCollapse)
            m_ScrollRect->setEnabled(isOpen);
    }
};

} // namespace Corvane
