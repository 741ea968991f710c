/*
 * Links keywords in texts to their tooltips between OnStart() and OnFinish(). ProcessKeywords()
 * replaces bracketed tags with links that carry the tag, and ShowTooltip() looks that tag up again
 * to fill the panel. Both go through Find(), which reads the settings each time.
 */
#include "core/Lifecycle.h"
#include "core/ui/KeywordLinkHandler.h"
#include "core/ui/TextHandler.h"
#include "framework/RegisterService.h"
#include "framework/UsesContext.h"
#include "ui/tooltips/KeywordTooltipsSetting.h"
#include "ui/tooltips/Tooltip.h"

#include <algorithm>

namespace Corvane {
namespace {

/// Turns "[Burn]" in texts into a word that tells what it means when players touch it. Screens know nothing
/// of it: their text handlers ask here.
class KeywordTooltipService final : public UsesContext,
                                    public IStarteableWithContext,
                                    public IKeywordTextProcessor,
                                    public IKeywordTooltipDisplay {
    void OnStart(IContext&) override
    {
        TextHandler::DefaultLinkColor = Settings<KeywordTooltipsSetting>().DefaultColor;
        TextHandler::SetKeywordProcessor(this);
        KeywordLinkHandler::Display = this;
    }
    void OnFinish(IContext&) override
    {
        TextHandler::DefaultLinkColor = TextHandler::OriginalLinkColor;
        // Both places hold plain pointers to this service, so they are cleared before it can go
        // away.
        TextHandler::SetKeywordProcessor(nullptr);
        KeywordLinkHandler::Display = nullptr;
    }

    const KeywordTooltipSetup* Find(std::string_view tag) const
    {
        const std::vector<KeywordTooltipSetup>& keywords = Settings<KeywordTooltipsSetting>().Keywords;
        // Searching from the back lets the last of equal tags win. An empty tag matches nothing,
        // so "[]" stays as written.
        const auto found = std::find_if(keywords.rbegin(), keywords.rend(),
            [&](const KeywordTooltipSetup& keyword) { return !tag.empty() && keyword.Tag == tag; });
        // Points into the settings' own list, so it must not be kept beyond changes to that list.
        return found == keywords.rend() ? nullptr : &*found;
    }

    std::string ProcessKeywords(std::string_view text, eng::Colour colour) override
    {
        std::string linked;
        while (!text.empty()) {
            const size_t open = std::min(text.find('['), text.size());
            linked += text.substr(0, open);
            text.remove_prefix(open);
            // Starts at 1 to skip the opening bracket. Another "[" before any "]" ends the
            // attempt: "[a [Burn]" first copies "[a ", then tries "[Burn]" on the next round.
            const size_t close = text.find_first_of("[]", 1);
            const bool isClosed = close != text.npos && text[close] == ']';
            const KeywordTooltipSetup* keyword = isClosed ? Find(text.substr(1, close - 1)) : nullptr;
            if (keyword)
                linked += Link(*keyword, colour);
            else
                linked += text.substr(0, isClosed ? close + 1 : close); // as it is written
            // Without a further bracket close is npos, which the minimum cuts to the rest of the
            // text, so the loop ends.
            text.remove_prefix(std::min(isClosed ? close + 1 : close, text.size()));
        }
        return linked;
    }
    std::string Link(const KeywordTooltipSetup& keyword, eng::Colour colour) const
    {
        const auto& settings = Settings<KeywordTooltipsSetting>();
        // Dark means that the channels average below a half: 0.2 each adds up to 0.6. The
        // keyword's own colour still goes first.
        const bool isDark = colour.r + colour.g + colour.b < 1.5f;
        const std::string name = keyword.DisplayName.GetTranslation();
        return TextHandler::FormatLink(keyword.Tag, name.empty() ? keyword.Tag : name,
            keyword.OverrideColor ? keyword.Color
                : isDark          ? settings.DefaultDarkColor
                                  : settings.DefaultColor);
    }

    void ShowTooltip(std::string_view keywordTag, eng::Rectangle& anchor) override
    {
        // A tag that has no keyword shows no panel.
        const KeywordTooltipSetup* keyword = Find(keywordTag);
        if (!keyword)
            return;
        TooltipScreenSceneryData told;
        told.Icon = keyword->Icon;
        told.Title = keyword->TooltipTitle.GetTranslation();
        told.Text = keyword->TooltipText.GetTranslation();
        told.Anchor = &anchor;
        // The qualifier is needed, as the member of the same name hides the free function.
        Corvane::ShowTooltip(Context(), std::move(told));
    }
};

const RegisterService<KeywordTooltipService> Registered;

} // namespace
} // namespace Corvane
