/*
 * Changes the language in a running game and looks at the fonts, the reading direction and the
 * texts that follow from it. The settings are filled before the game starts. Fonts need some
 * frames to load, while the direction changes at once, and a language whose fonts are missing
 * stays chosen but is shown in English.
 */
#include "TestGame.h"
#include "engine/assets/Asset.h"
#include "engine/text/Font.h"
#include "engine/text/ReadingDirection.h"
#include "engine/text/Texts.h"
#include "ui/ILanguageFonts.h"
#include "ui/LocalizationCommonSetting.h"

using namespace Corvane;

TEST(LocalizationService, GivesALanguageItsFonts)
{
    TestGame game;
    LocalizationOverride& german = game.Settings<LocalizationCommonSetting>().Overrides.emplace_back();
    german.LanguageCode = "de";
    german.MainAsset = eng::AssetAddress("fonts/Text");
    FontOverride& titles = german.FontOverrides.emplace_back();
    titles.OriginalAsset = eng::AssetAddress("fonts/Title");
    titles.OverrideAsset = eng::AssetAddress("fonts/Other");
    game.Start();

    eng::Texts& texts = eng::Texts::current();
    const auto shown = [&](const char* language, const char* font) {
        texts.setLanguage(language);
        // Time for the fonts to load.
        game.Advance(0.1);
        return texts.fontInPlaceOf(font);
    };
    const auto main = eng::load<eng::Font>("fonts/Text"), other = eng::load<eng::Font>("fonts/Other");
    EXPECT_EQ(shown("en", "fonts/Title"), nullptr);
    // A font with an entry of its own gets that one, any other gets the main font. English has no
    // entry and keeps its fonts, hence nullptr.
    EXPECT_EQ(shown("de", "fonts/Title").get(), other.get());
    EXPECT_EQ(shown("de", "fonts/Unlisted").get(), main.get());
    EXPECT_EQ(shown("en", "fonts/Title"), nullptr);
    texts.setLanguage("de");
    // No frame passes between the two, so the German fonts arrive when English is chosen already.
    // They must not be used then.
    texts.setLanguage("en"); // before the fonts have come
    EXPECT_EQ(shown("en", "fonts/Title"), nullptr);
}

TEST(LocalizationService, MirrorsALanguageThatIsReadFromTheRight)
{
    TestGame game;
    auto& settings = game.Settings<LocalizationCommonSetting>();
    settings.UseDefaultSetup = true; // for all languages but English
    settings.Default.SetRTL = true;
    // An entry of its own, even one that sets nothing, takes English out of the default.
    settings.Overrides.emplace_back().LanguageCode = "en";
    game.Start();
    EXPECT_FALSE(eng::readsFromRight());
    eng::Texts::current().setLanguage("de");
    EXPECT_TRUE(eng::readsFromRight()) << "at once: screens are shown anew now";
    eng::Texts::current().setLanguage("en");
    EXPECT_FALSE(eng::readsFromRight());
}

/// A download may bring them later, for whose picture they are wanted, too.
TEST(LocalizationService, SpeaksEnglishUntilTheFontsHaveCome)
{
    TestGame game;
    LocalizationOverride& german = game.Settings<LocalizationCommonSetting>().Overrides.emplace_back();
    german.LanguageCode = "de";
    german.MainAsset = eng::AssetAddress("fonts/StillInItsPack");
    eng::Texts& texts = eng::Texts::current();
    texts.setLanguage("de");
    // Asked for by language, these don't depend on the fonts and serve to compare with.
    const std::string inEnglish = texts.translate("MESSAGES_TITLE", "en"),
                      inGerman = texts.translate("MESSAGES_TITLE", "de");
    auto& fonts = *game.Context.Services().Require<ILanguageFonts>();
    game.Run(fonts.LoadEarly());
    // Without a language named, the text falls back to English, as the font can't be loaded.
    EXPECT_EQ(texts.translate("MESSAGES_TITLE"), inEnglish);
    EXPECT_EQ(texts.language().code, "de") << "the player's choice stays";
    // A font that is there: the next start must try again and not remember the failure.
    german.MainAsset = eng::AssetAddress("fonts/Text");
    game.Start();
    EXPECT_EQ(texts.translate("MESSAGES_TITLE"), inGerman);
}
