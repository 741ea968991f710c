#include "Pictures.h"
#include "ads/privacy/ConsentForm.h"
#include "desktop/ads/SimulatedAds.h"
#include "engine/data/Clock.h"
#include "engine/data/Preferences.h"
#include "platform/IPrivacyService.h"
#include "play/Player.h"
#include "ui/sceneries/ISceneryService.h"

namespace Corvane {
namespace {

/// Opens the questions from the options.
struct Asked : Player {
    Asked()
    {
        eng::Preferences::current().remove("Consent.IsGrown");
        Tap("Options");
        ComeTo("Options");
        Ask();
    }
    void Ask()
    {
        Tap("Privacy");
        ComeTo("Consent");
    }
    void Answer(std::initializer_list<const char*> taps)
    {
        for (const char* tap : taps) {
            Tap(tap);
            Wait(0.5); // buttons rest while the question changes
        }
        ComeTo("Options");
    }
    const Permissions& Allows() { return Service<IPrivacyService>().Allows(); }
};

TEST(Consent, AsksGrownPlayersForAYesOrANo)
{
    Asked player;
    player.Answer({"16 or older", "No", "Yes"});
    EXPECT_TRUE(player.Allows().HasConsent());
    player.Ask();
    EXPECT_FALSE(player.Sees("16 or older"));
    player.Answer({"Yes", "No"});
    EXPECT_FALSE(player.Allows().HasConsent());
    EXPECT_TRUE(player.Allows().CanRequestAds());
}

TEST(Consent, AsksOnlyOnceWhoGoesAfterTheFirstQuestion)
{
    Asked player;
    eng::Preferences::current().remove("Consent.Answer");
    player.Tap("16 or older");
    player.Wait(0.3);
    player.Tap("Yes");
    player.Wait(0.3);
    player.Service<ISceneryService>().TryRequestBack();
    player.ComeTo("Options");
    EXPECT_EQ(eng::Preferences::current().text("Consent.Answer"), "2221") << "no to ads, yes to the rest";
}

TEST(Consent, IsNoForChildren)
{
    Asked child;
    EXPECT_TRUE(child.Allows().HasConsent()); // by somebody else who used the phone
    child.Answer({"Under 16"});
    EXPECT_FALSE(child.Allows().HasConsent());
    const auto& ads = dynamic_cast<SimulatedAds&>(child.Service<IAdsProvider>());
    EXPECT_EQ(ads.Audience(), AdsAudience::Children) << "the partners are told";
    EXPECT_FALSE(child.Sees("Privacy")) << "the next answer would only be another one";
    eng::Preferences::current().set("Consent.ChildSince", (eng::now() + eng::TimeSpan::ofDays(400)).ticks());
    EXPECT_TRUE(ConsentForm::MayAsk()) << "the phone's clock was wrong: the rest would last for years";
}

const pictures::Moments All{{"screen-consent-age", [](const auto& file) { Asked().TakePicture(file); }},
    {"screen-consent", [](const auto& file) {
         Asked player;
         player.Tap("16 or older");
         player.Wait(0.3);
         player.TakePicture(file);
     }}};

} // namespace
} // namespace Corvane
