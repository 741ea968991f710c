#include "engine/data/Text.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextField.h"
#include "ui/LocalizedTermId.h"

namespace Corvane {

/// The delete button waits until players have typed a word: nobody loses a castle to a slip of the thumb.
class DeleteAccountConfirmInput final : public eng::Component {
    DESCRIBED(DeleteAccountConfirmInput, eng::Component)
    FIELD(eng::Handle<eng::TextField>, m_InputField);
    FIELD(eng::Handle<eng::Control>, m_DeleteButton);
    FIELD(eng::Handle<eng::Label>, m_InstructionLabel); // may be none
    FIELD(LocalizedTermId, m_ConfirmWord);
    FIELD(LocalizedTermId, m_InstructionTerm); // with {0} for the word; may be none

    void enabled() override
    {
        m_InputField->setSilently("");
        OnInputChanged("");
        m_InputField->changed.add({this, &DeleteAccountConfirmInput::OnInputChanged});
        if (m_InstructionLabel && m_InstructionTerm.HasValidTermId())
            m_InstructionLabel->setText(
                m_InstructionTerm.GetTranslationFormatted(m_ConfirmWord.GetTranslation()));
    }
    void disabled() override
    {
        if (m_InputField)
            m_InputField->changed.remove({this, &DeleteAccountConfirmInput::OnInputChanged});
    }
    void OnInputChanged(const std::string& value)
    {
        m_DeleteButton->setInteractable(
            eng::equalIgnoringCase(eng::trimmed(value), m_ConfirmWord.GetTranslation()));
    }
};

} // namespace Corvane
