#pragma once

#include "platform/ConsentSnapshot.h"

namespace Corvane {

/// What the game may do with what it knows of the player. Without an answer: nothing.
class Permissions {
public:
    Permissions() = default;
    explicit Permissions(ConsentSnapshot consent)
        : m_Consent(std::move(consent))
        , m_IsAnswered(m_Consent.Status == 2 || m_Consent.Status == 3)
    {
    }
    bool IsAnswered() const { return m_IsAnswered; }

    // --- ads
    bool CanRequestAds() const { return m_IsAnswered && (m_Consent.CanRequestAds || m_Consent.Status == 2); }
    bool HasConsent() const
    {
        return m_IsAnswered && !m_Consent.DeniesAdvertisingPartner(AppLovin);
    } // personal
    bool CanSendAdvertisingAnalytics() const { return CanRequestAds() && HasConsent(); }
    bool CanRequestOfferWall() const
    {
        return CanRequestAds() && !m_Consent.DeniesAdvertisingPartner(Tapjoy);
    }

    // --- analytics
    bool CanCollectAnalytics() const
    {
        if (!m_IsAnswered || m_Consent.DeniesPurpose(3))
            return false;
        const char mode = m_Consent.ConsentMode.size() == 4 ? m_Consent.ConsentMode[3] : '0';
        if (mode == '1' || mode == '3')
            return true;
        return m_Consent.GdprApplies != 1 || !m_Consent.PurposeConsents.starts_with("0");
    }
    /// Events without anything that leads to the player.
    bool CanSendLimitedAnalytics() const { return m_IsAnswered && !CanCollectAnalytics(); }

    // --- where players come from
    bool CanSendAttribution() const
    {
        return m_IsAnswered
            && (m_Consent.IsConsentNotRequired() || !m_Consent.PurposeConsents.starts_with("0"));
    }
    bool CanShareAttribution() const
    {
        return CanSendAttribution() && !m_Consent.DeniesAdvertisingPartner(Singular);
    }

    /// Who allows all partners, as `ConsentSnapshot::AdditionalConsent` says it.
    static std::string AllPartners()
    {
        std::string partners;
        for (const int partner : {Singular, AppLovin, Tapjoy})
            partners += (partners.empty() ? "2~" : ".") + std::to_string(partner);
        return partners;
    }

private:
    // In the list of partners that players answer for.
    static constexpr int Singular = 1046, AppLovin = 1301, Tapjoy = 1985;

    ConsentSnapshot m_Consent;
    bool m_IsAnswered = false;
};

} // namespace Corvane
