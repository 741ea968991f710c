#pragma once

#include "core/Messages.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace Corvane {

/// The part of screens and widgets that keeps what they show up to date.
class Follower {
protected:
    /// For `OnShow`: calls `refresh` now, and whenever `source` tells something, until the screen is hidden.
    /// The source is a notice, or a message such as InventoryMessages::ITEM_CHANGE.
    template <class... Values> void Follow(eng::Notice<Values...>& source, const eng::Callback<>& refresh)
    {
        source.add(StartHearing(refresh));
    }
    template <class... Payload>
    void Follow(const MessageChannel<Payload...>& source, const eng::Callback<>& refresh)
    {
        Messages::Subscribe(
            source, eng::Callback<Payload...>(&StartHearing(refresh), &eng::EventHearer::hear<Payload...>));
    }
    void StopFollowing() { m_Followed.clear(); }

private:
    class Followed final : public eng::EventHearer {
    public:
        explicit Followed(const eng::Callback<>& refresh)
            : Refresh(refresh)
        {
        }
        const eng::Callback<> Refresh;

    private:
        void heard() override
        {
            const eng::Callback<> refresh = Refresh; // it may close the screen, and end this
            refresh();
        }
    };

    eng::EventHearer& StartHearing(const eng::Callback<>& refresh)
    {
        const bool isNew = std::ranges::none_of(
            m_Followed, [&](const auto& followed) { return followed->Refresh == refresh; });
        eng::EventHearer& hearer = *m_Followed.emplace_back(std::make_unique<Followed>(refresh));
        if (isNew) // several sources may refresh the same: once is enough
            refresh();
        return hearer;
    }

    std::vector<std::unique_ptr<Followed>> m_Followed; // a listener that is gone hears nothing more
};

} // namespace Corvane
