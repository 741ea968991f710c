/*
 * Loads the fonts of the current language and hands them to the texts, along with the reading
 * direction. The early load, the start and each change of language all go through LoadLanguage.
 * Loads may overlap, so m_Language names the latest one, and only a load that still matches it may
 * set fonts.
 */
#include "core/Lifecycle.h"
#include "engine/assets/Asset.h"
#include "engine/text/Font.h"
#include "engine/text/ReadingDirection.h"
#include "engine/text/Texts.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/ILanguageFonts.h"
#include "ui/LocalizationCommonSetting.h"

namespace Corvane {

namespace {

/// Gives the labels the fonts and the direction of the player's language, now and whenever another one is
/// chosen.
class LocalizationService final : public ILanguageFonts,
                                  public IStarteableWithContextAsync,
                                  public UsesContext {
    std::string m_Language; // whose fonts are shown or on their way

    eng::Task<> LoadEarly() override
    {
        try {
            co_await LoadLanguage();
        } catch (const eng::Error& error) {
            // Cancellation must reach the caller; other engine errors are only logged, so that the
            // early screens can go on without the fonts.
            if (error.kind() == eng::ErrorKind::Cancelled)
                throw;
            eng::logWarning("the fonts of the language aren't there yet: " + std::string(error.what()));
        }
    }
    eng::Task<> OnStartAsync(IContext&) override
    {
        // Added before the first load, so that a change of language during it isn't missed.
        eng::Texts::current().languageChanged.add({this, &LocalizationService::OnLanguageChanged});
        return LoadLanguage();
    }
    void OnLanguageChanged()
    {
        // LoadLanguage sets m_Language before it waits, so a repeated signal for the same language
        // starts no second load.
        if (m_Language != eng::Texts::current().language().code)
            eng::detach(LoadLanguage());
    }

    eng::Task<> LoadLanguage()
    {
        const std::string language = m_Language = eng::Texts::current().language().code;
        const LocalizationOverride* wanted = Settings<LocalizationCommonSetting>().GetLocalization(language);
        // Set before the fonts are awaited; a language without an entry reads from the left.
        eng::setReadsFromRight(wanted && wanted->SetRTL);
        eng::Texts::Fonts fonts;
        std::exception_ptr failure;
        try {
            fonts = co_await LoadFonts(wanted);
        } catch (...) {
            failure = std::current_exception();
            if (eng::isCancelled(failure))
                throw; // the service is gone
            fonts = {{"", nullptr}}; // players read another language meanwhile
        }
        // If "ja" is chosen while "en" still loads, m_Language is "ja" and the "en" load drops its
        // result here.
        if (m_Language == language) {
            if (failure)
                eng::setReadsFromRight(false);
            eng::Texts::current().setFonts(std::move(fonts)); // another language's would lack letters
            if (failure)
                m_Language.clear(); // who chooses it once more tries once more
        }
        // Thrown only now, when direction, fonts and m_Language are settled; LoadEarly logs it.
        if (failure)
            std::rethrow_exception(failure);
    }
    // Loads one font after another. One failure throws away the whole set, and no entry gives an
    // empty one.
    eng::Task<eng::Texts::Fonts> LoadFonts(const LocalizationOverride* wanted)
    {
        eng::Texts::Fonts fonts;
        if (wanted && !wanted->MainAsset.isEmpty())
            fonts[""] = co_await Load(wanted->MainAsset);
        if (wanted)
            for (const FontOverride& one : wanted->FontOverrides)
                fonts[one.OriginalAsset.text()] = co_await Load(one.OverrideAsset);
        co_return fonts;
    }
    eng::Task<std::shared_ptr<eng::Font>> Load(eng::AssetAddress font)
    {
        // Bound to the life of this service: a load that outlives it ends as cancelled, which
        // LoadLanguage passes on untouched.
        const eng::Asset<eng::Font> loaded = co_await eng::load<eng::Font>(font, eng::life(lifeMark()));
        co_return loaded.reference().share();
    }
};

const RegisterService<LocalizationService> Registered;

} // namespace

} // namespace Corvane
