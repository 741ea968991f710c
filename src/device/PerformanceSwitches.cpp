#include "device/IPerformanceService.h"
#include "engine/objects/Object.h"

// What designers put on parts of scenes and templates that only strong devices show.
namespace Corvane {

namespace {

bool IsAtLeast(PerformanceDetails least)
{
    return !IPerformanceService::Current || IPerformanceService::Current->Details() >= least;
}

} // namespace

/// Switches a component on or off, once.
class EnableComponentOnPerformance final : public eng::Component {
    DESCRIBED(EnableComponentOnPerformance, eng::Component)
    FIELD(eng::Handle<eng::Component>, m_Component);
    FIELD(PerformanceDetails, m_MinDetails) = PerformanceDetails::Medium;

    void start() override
    {
        if (m_Component)
            m_Component->setEnabled(IsAtLeast(m_MinDetails));
    }
};

/// Shows its object on such devices only, also when the player chooses other details later.
class EnableOnPerformance final : public eng::Component, public IPerformanceChangeListener {
    DESCRIBED(EnableOnPerformance, eng::Component)
    FIELD(PerformanceDetails, m_MinDetails) = PerformanceDetails::Medium;

    void start() override
    {
        if (IPerformanceService::Current)
            IPerformanceService::Current->Register(*this);
    }
    void destroyed() override
    {
        if (IPerformanceService::Current)
            IPerformanceService::Current->UnRegister(*this);
    }
    void OnPerformanceChange(PerformanceDetails details) override
    {
        object().setActive(details >= m_MinDetails);
    }
};

/// Saves weak devices a component.
class RemoveComponentOnPerformance final : public eng::Component {
    DESCRIBED(RemoveComponentOnPerformance, eng::Component)
    FIELD(eng::Handle<eng::Component>, m_Component);
    FIELD(PerformanceDetails, m_MinDetails) = PerformanceDetails::Medium;

    void start() override
    {
        if (!IsAtLeast(m_MinDetails))
            eng::destroy(m_Component);
    }
};

/// Saves weak devices its object; reversed, it is what they show instead.
class RemoveOnPerformance final : public eng::Component {
    DESCRIBED(RemoveOnPerformance, eng::Component)
    FIELD(bool, m_Reverse) = false;
    FIELD(PerformanceDetails, m_MinDetails) = PerformanceDetails::Medium;

    void start() override
    {
        if (IsAtLeast(m_MinDetails) == m_Reverse)
            eng::destroy(&object());
    }
};

} // namespace Corvane
