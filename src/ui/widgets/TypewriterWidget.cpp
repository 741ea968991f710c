#include "engine/tasks/Time.h"
#include "engine/ui/Label.h"
#include "ui/LocalizationCommonSetting.h"
#include "ui/widgets/BaseTextRevealer.h"

namespace Corvane {

/// Types a text, in real time: games stand while somebody reads.
class TypewriterWidget final : public BaseTextRevealer {
    DESCRIBED(TypewriterWidget, BaseTextRevealer)
    FIELD(eng::Handle<eng::Label>, m_Text); // none: the one on this object
    FIELD(bool, m_OverrideSettings) = false; // its own delays hold, not those that all texts share
    FIELD(float, m_CharDelay) = 0.015f;
    FIELD(float, m_NewLineDelay) = 0.1f;
    FIELD(bool, m_AutoPlayOnEnable) = false;
    bool m_IsRevealing = false;
    int m_Revealed = 0;
    float m_Time = 0; // since the last character

    void created() override
    {
        if (!m_Text)
            m_Text = get<eng::Label>();
    }
    void enabled() override
    {
        if (m_AutoPlayOnEnable)
            Play();
    }
    void disabled() override { RevealAll(); }

    bool IsRevealing() const override { return m_IsRevealing && isRunning(); }
    void Play() override
    {
        m_IsRevealing = m_Text.exists();
        m_Revealed = 0;
        m_Time = 0;
        if (m_Text)
            m_Text->setVisibleCharacters(0);
    }
    void RevealAll() override
    {
        m_IsRevealing = false;
        if (m_Text)
            m_Text->setVisibleCharacters(-1);
    }

    /// Before each character, and before the first one of a line.
    std::pair<float, float> Delays() const
    {
        if (m_OverrideSettings || !HasContext())
            return {m_CharDelay, m_NewLineDelay};
        const auto& common = Settings<LocalizationCommonSetting>();
        return {common.TypewriterCharDelay, common.TypewriterNewLineDelay};
    }
    void lateUpdate() override
    {
        if (!m_IsRevealing)
            return;
        const auto [charDelay, newLineDelay] = Delays();
        m_Time += eng::realFrameTime();
        constexpr float MomentToSee = 0.3f; // a tap meant to complete the text may come just too late
        const std::vector<eng::LabelCharacter> characters = m_Text->characters();
        const auto count = static_cast<int>(characters.size());
        while (m_Revealed < count) {
            const bool endsLine = characters[static_cast<size_t>(m_Revealed)].ascender == 0; // has no glyph
            const float delay = endsLine ? newLineDelay : charDelay;
            if (m_Time < delay)
                return m_Text->setVisibleCharacters(m_Revealed);
            m_Time -= delay;
            ++m_Revealed;
        }
        m_Text->setVisibleCharacters(-1);
        if (m_Time >= MomentToSee)
            RevealAll();
    }
};

} // namespace Corvane
