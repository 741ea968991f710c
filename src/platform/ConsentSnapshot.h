#pragma once

#include <string>
#include <string_view>

namespace Corvane {

/// What the consent platform knows of the player, in the forms that advertisers have agreed on. Texts that
/// are missing or can't be read deny nothing by themselves: see Permissions for what follows from all of it.
struct ConsentSnapshot {
    int Status = 0; // 2: nothing has to be asked, 3: the player has answered
    bool CanRequestAds = false;
    bool PrivacyOptionsRequired = false; // players must find a way to change their answer
    int GdprApplies = -1; // 1 yes, 0 no, -1 unknown
    std::string ConsentMode; // a digit each for ad storage, ad user data, personal ads, analytics; 2 denies
    std::string PurposeConsents; // of the consent framework, from purpose 1 on; 0 denies
    std::string AdditionalConsent; // "2~1301.1985": the partners that the player allows
    std::string UsPrivacy; // "1YNN"; the third letter opts out of sale
    std::string Gpp; // the same in a newer form
    std::string ErrorStage; // where the platform failed
    int ErrorCode = 0; // 0: it didn't

    bool HasFailed() const { return ErrorCode != 0; }
    bool HasFailedToAsk() const { return HasFailed() && ErrorStage == "presentation"; }
    void KeepFrom(const ConsentSnapshot& earlier); // what a failure has left out

    bool DeniesPurpose(size_t purpose) const { return purpose < 4 && IsAt(ConsentMode, purpose, '2'); }
    bool DeniesTcfPurpose(size_t purpose) const { return IsAt(PurposeConsents, purpose - 1, '0'); }
    bool HasTcfPurposeRecord() const { return PurposeConsents.size() > 3; }
    bool IsConsentNotRequired() const { return GdprApplies == 0 || (GdprApplies == -1 && Status == 2); }
    bool DeniesMeasurementPartner(int partner) const;
    bool DeniesAdvertisingPartner(int partner) const;
    bool HasSaleOptOut() const { return IsAt(UsPrivacy, 2, 'Y') || GppOptOut() == 1; }
    int GppOptOut() const; // 1 opted out, 2 did not, 0 says nothing, -1 can't be read

private:
    static bool IsAt(std::string_view text, size_t place, char letter)
    {
        return place < text.size() && text[place] == letter;
    }
    bool HasRecordedPartnerRefusal(int partner) const;
};

} // namespace Corvane
