#include "castle/hub/CastleShowcase.h"
#include "framework/Condition.h"
#include "ui/screens/ScreenWidget.h"

namespace Corvane {

/// Somebody who visits the castle for a while, such as a merchant: stands in the picture, with a bubble to
/// tap, as long as a condition holds.
class HubGuestWidget final : public ScreenWidget {
    DESCRIBED(HubGuestWidget, ScreenWidget)
    FIELD(std::unique_ptr<Condition>, m_Condition);
    FIELD(eng::Handle<eng::Object>, m_Bubble);
    FIELD(int, m_Place) = 0; // among the showcase's buildings
    FIELD(eng::AssetAddress, m_Model);
    std::optional<bool> m_IsHere;
    float m_Age = 0; // seconds since the condition was asked

    static constexpr float Patience = 1;

    void OnShow(bool) override { Ask(); }
    void OnUpdate(float time, bool) override
    {
        m_Age += time;
        if (m_Age >= Patience)
            Ask();
    }

    void Ask()
    {
        m_Age = 0;
        const bool isHere = IsTrue(m_Condition.get(), Context());
        if (std::exchange(m_IsHere, isHere) == isHere)
            return;
        m_Bubble->setActive(isHere);
        eng::detach(Service<CastleShowcase>().ShowBuilding(
            static_cast<size_t>(m_Place), isHere ? m_Model : eng::AssetAddress()));
    }
};

} // namespace Corvane
