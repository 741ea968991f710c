#pragma once

#include "framework/commands/Command.h"
#include "shop/ShopIds.h"

namespace Corvane {

/// Begins an offer, or reminds of one that runs, when its events come.
class SpecialOfferCommand final : public Command {
public:
    enum class Moment { Start, Reminder };
    SpecialOfferCommand(const SpecialOfferSettingID& offer, Moment moment);
    SpecialOfferCommand(const SpecialOfferSettingID& offer, const CommandEventId& wanted); // reminds once

private:
    bool IsNeeded() const override;
    eng::Task<> OnExecuteAsync() override;

    const SpecialOfferSettingID m_OfferId;
    const Moment m_Moment;
};

} // namespace Corvane
