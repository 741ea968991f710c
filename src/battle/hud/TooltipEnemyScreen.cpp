#include "abilities/attributes/BonusAttributeSetting.h"
#include "battle/hud/StageInfoEnemyWidget.h"
#include "core/ui/ImageExtensions.h"
#include "core/ui/TextHandler.h"
#include "settings/enemies/BaseEnemySetting.h"
#include "ui/screens/ScreenView.h"

namespace Corvane {

/// All that players may know of one kind of enemy.
class TooltipEnemyScreen final : public ScreenView {
    DESCRIBED(TooltipEnemyScreen, ScreenView)
    FIELD(eng::Handle<eng::Image>, m_Image);
    FIELD(eng::Handle<TextHandler>, m_EnemyName);
    FIELD(eng::Handle<TextHandler>, m_EnemyDescription);
    FIELD(eng::Handle<eng::Object>, m_AttributesGroup); // hidden when nothing protects it
    FIELD(eng::Handle<TextHandler>, m_Attributes); // one in each line

    eng::Task<> OnSetupBeforeShow(const DependencyLocator& dataDelivery) override
    {
        if (const auto* data = dataDelivery.Get<EnemyInfoData>())
            ShowEnemy(*data->Enemy.operator->());
        return eng::finished();
    }

    void ShowEnemy(const BaseEnemySetting& enemy)
    {
        m_EnemyName->SetText(enemy.EnemyName.GetTranslation());
        m_EnemyDescription->SetText(enemy.EnemyDescription.GetTranslation());
        eng::detach(LoadSprite(m_Image, enemy.MainIcon));
        const std::string defences = DescribeDefences(enemy);
        m_AttributesGroup->setActive(!defences.empty());
        m_Attributes->SetText(defences);
    }

    static std::string DescribeDefences(const BaseEnemySetting& enemy)
    {
        struct Defence {
            const AttributeSettings* Attribute;
            double Power;
            int Order() const { return Attribute->SortOrder; }
        };
        std::vector<Defence> defences;
        for (const ItemAttribute& item : enemy.AttributeData.Attributes) {
            const auto* defence = eng::as<const DefenseEffectAttributeSetting>(item.Sid.GetSettings());
            const double power = defence ? defence->GeneratePower(1, item.V) : 0;
            if (std::abs(power) > 0) // false for what is no number, too
                defences.insert(std::ranges::upper_bound(defences, defence->SortOrder, {}, &Defence::Order),
                    {defence, power});
        }
        std::string text;
        for (const Defence& defence : defences)
            text += (text.empty() ? "" : "\n") + defence.Attribute->GetDescription(defence.Power, 1);
        return text;
    }
};

} // namespace Corvane
