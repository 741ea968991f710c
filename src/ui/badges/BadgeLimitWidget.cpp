#include "engine/ui/Group.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Lets only the most important of these badges be seen: where everything glows, nothing does. The others
/// come once those are dealt with.
class BadgeLimitWidget final : public ScreenWidget {
    DESCRIBED(BadgeLimitWidget, ScreenWidget)
    FIELD(std::vector<eng::Handle<eng::Object>>, m_Badges); // the most important first
    FIELD(int, m_Most) = 2;

    void OnShow(bool) override { Choose(); }
    void OnUpdate(float, bool) override { Choose(); }

    void Choose() const
    {
        int left = m_Most;
        for (const eng::Handle<eng::Object>& badge : m_Badges)
            badge->getOrAdd<eng::Group>().setAlpha(badge->isActive() && left-- > 0 ? 1.f : 0.f);
    }
};

} // namespace Corvane
