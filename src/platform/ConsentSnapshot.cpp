#include "platform/ConsentSnapshot.h"

#include <algorithm>
#include <charconv>
#include <ranges>

namespace Corvane {

namespace {

int Base64UrlValue(char letter)
{
    constexpr std::string_view Letters = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789-_";
    const size_t value = Letters.find(letter);
    return value == std::string_view::npos ? -1 : static_cast<int>(value);
}

} // namespace

void ConsentSnapshot::KeepFrom(const ConsentSnapshot& earlier)
{
    for (std::string ConsentSnapshot::* text :
        {&ConsentSnapshot::ConsentMode, &ConsentSnapshot::PurposeConsents,
            &ConsentSnapshot::AdditionalConsent, &ConsentSnapshot::UsPrivacy, &ConsentSnapshot::Gpp})
        if ((this->*text).empty())
            this->*text = earlier.*text;
    if (Status == 0)
        Status = earlier.Status;
    if (GdprApplies == -1)
        GdprApplies = earlier.GdprApplies;
    if (HasFailedToAsk())
        CanRequestAds = earlier.CanRequestAds;
}

/// A list that can't be read refuses nobody.
bool ConsentSnapshot::HasRecordedPartnerRefusal(int partner) const
{
    const std::string_view consent = AdditionalConsent;
    const size_t versionEnd = consent.find('~');
    const std::string_view version = consent.substr(0, versionEnd);
    if (Status != 3 || versionEnd == consent.npos || (version != "1" && version != "2"))
        return false;
    const size_t start = versionEnd + 1;
    const std::string_view partners = consent.substr(start, consent.find('~', start) - start);
    if (partners.empty())
        return true;
    bool isAllowed = false;
    for (const auto part : std::views::split(partners, '.')) {
        const std::string_view text(part.begin(), part.end());
        int id = 0;
        const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), id);
        if (error != std::errc() || end != text.data() + text.size() || id < 1)
            return false;
        isAllowed |= id == partner;
    }
    return !isAllowed;
}

bool ConsentSnapshot::DeniesMeasurementPartner(int partner) const
{
    return !IsConsentNotRequired() && (DeniesTcfPurpose(1) || HasRecordedPartnerRefusal(partner));
}

bool ConsentSnapshot::DeniesAdvertisingPartner(int partner) const
{
    if (HasSaleOptOut())
        return true;
    if (GdprApplies != 1 || !HasTcfPurposeRecord()) {
        if (DeniesPurpose(0) || DeniesPurpose(1) || DeniesPurpose(2))
            return true;
        if (IsConsentNotRequired())
            return false;
    }
    return DeniesMeasurementPartner(partner) || DeniesTcfPurpose(3) || DeniesTcfPurpose(4);
}

int ConsentSnapshot::GppOptOut() const
{
    constexpr std::string_view Header = "DBABLA";
    const size_t head = Gpp.find('~');
    if ((head != 5 && head != 6) || Gpp.substr(0, head) != Header.substr(0, head) || Gpp.size() < head + 5)
        return -1;
    int values[4];
    for (size_t i = 0; i < 4; ++i)
        values[i] = Base64UrlValue(Gpp[head + 1 + i]);
    if ((values[0] != 1 && values[0] != 2) || std::ranges::min(values) < 0)
        return -1;
    const int optOuts[] = {values[3] >> 4 & 3, values[3] >> 2 & 3, values[3] & 3};
    return std::ranges::count(optOuts, 1) > 0 ? 1 : std::ranges::count(optOuts, 2) > 0 ? 2 : 0;
}

} // namespace Corvane
