#include "engine/text/FirstLanguage.h"

#include "engine/data/Preferences.h"
#include "engine/text/Texts.h"

namespace eng {

void speakAsTheSystem(const std::vector<std::string>& systemLanguages)
{
    if (Preferences::current().has("Language")) // Texts keep the choice there
        return;
    for (const std::string& language : systemLanguages)
        if (Texts::current().setLanguage(language))
            return Preferences::current().remove("Language"); // nobody has chosen it
}

} // namespace eng
