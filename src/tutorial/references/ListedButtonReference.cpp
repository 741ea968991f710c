#include "tutorial/references/TutorialButtonReference.h"

namespace Corvane {

/// A button of a list that its screen fills: that of one of the entries that show.
class ListedButtonReference final : public TutorialButtonReference {
    DESCRIBED(ListedButtonReference, TutorialButtonReference)
    FIELD(eng::Handle<eng::Object>, m_List);
    FIELD(int, m_Index) = 0;

    GuiButton* GetButton() const override
    {
        int index = 0;
        for (const eng::Object* entry : m_List->children())
            if (entry->isOn() && index++ == m_Index)
                return entry->below<GuiButton>();
        return nullptr;
    }
};

} // namespace Corvane
