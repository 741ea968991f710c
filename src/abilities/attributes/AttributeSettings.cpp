/*
 * Ties the settings of an attribute to an index in `AttributeSet` and turns attribute values into
 * text for the player. Descriptions go through `Describe`, which leaves the number to the kind's
 * own `FormatData`. The base class has neither effects nor defences; kinds that have them override
 * the getters.
 */
#include "abilities/attributes/AttributeSettings.h"

#include "abilities/attributes/AttributeSet.h"
#include "abilities/attributes/ElementSetting.h"
#include "abilities/attributes/ItemAttribute.h"
#include "engine/text/PlayerFormat.h"
#include "settings/CheckedNumbers.h"

namespace Corvane {

namespace {

const CheckedNumbers<GenerateItemAttribute> SignedShare(NumberRange::AnySign, {"V"});
const CheckedNumbers<ItemAttribute> SignedValue(NumberRange::AnySign, {"V"});
const CheckedNumbers<ElementSetting> SignedElement(NumberRange::AnySign, {"SortOrder"});
const CheckedNumbers<AttributeSettings> Signed(NumberRange::AnySign, {"SortOrder"});

std::string_view SignOf(double value)
{
    return value > 0 ? "+" : value < 0 ? "-" : "";
}

/// The number comes first, with its sign, unless the text says where.
std::string Describe(
    const AttributeSettings& kind, double value, int userLevel, const LocalizedTermId& description)
{
    // With "{0}" in the text the kind is asked for the value only, so it is up to the text to tell
    // whether that is a gain or a loss.
    const std::string text = description.GetTranslation();
    return text.find("{0}") != std::string::npos
        ? description.GetTranslationFormatted(kind.FormatData(value, userLevel, {.OnlyValue = true}))
        : kind.FormatData(value, userLevel, {}) + " " + text;
}

} // namespace

AttributeSettings::~AttributeSettings()
{
    // Settings that were never initialised hold no index. Counting them as returned could restart
    // the numbering while other attributes still use theirs.
    if (m_Index != NoIndex)
        AttributeSet::ReturnIndex();
}

// To be called once for each object: a second call would take another index, but the destructor
// returns just one, so the numbering could no longer restart.
void AttributeSettings::Initialize()
{
    m_Index = AttributeSet::TakeIndex();
}

// Shows the power at level 1. For an effect, that is what it makes of a base of 1.
double AttributeSettings::GetDisplayPower(double value) const
{
    const double power = GeneratePower(1, value);
    const auto* effect = dynamic_cast<const EffectAttributeSettings*>(this);
    return effect ? effect->ApplyEffect(power, 1) : power;
}

const AttributeList& AttributeSettings::GetEffectAttributes() const
{
    // Static because a reference to it is returned, which has to stay valid after the call.
    static const AttributeList none;
    return none;
}

const AttributeList& AttributeSettings::GetDefenseAttributes() const
{
    static const AttributeList none;
    return none;
}

eng::Colour AttributeSettings::GetColor(double) const
{
    return NormalColor;
}

std::string AttributeSettings::FormatNumber(double value, bool asPercentage, const Format& format)
{
    const double size = std::abs(value);
    // Small numbers keep more decimals, up to two below 1 and one below 1000, so 0.25 doesn't turn
    // into 0.3.
    const std::string number = size < 1 ? eng::formatForPlayer("{0:0.##}", size) // as seconds between shots
        : size < 1000                   ? eng::formatForPlayer("{0:0.#}", size)
                                        : eng::countForPlayer(size);
    // A pattern takes precedence over `asPercentage`: it gets the number without the factor of
    // 100, and the sign as a second argument that `OnlyValue` empties.
    if (!format.Pattern.empty())
        return eng::formatForPlayer(format.Pattern, number, format.OnlyValue ? "" : SignOf(value));
    const std::string shown = asPercentage ? eng::formatForPlayer("{0:0.#}", size * 100) : number;
    if (format.OnlyValue)
        return shown;
    // The sign was left out of the number above and is put in front here: -0.25 as a percentage
    // becomes "-25" before the percent sign is added.
    const std::string text = std::string(SignOf(value)) + shown;
    return asPercentage ? eng::percentForPlayer(text) : text;
}

std::string AttributeSettings::GetDescription(double value, int userLevel) const
{
    return Describe(*this, value, userLevel, Description);
}

std::string AttributeSettings::GetLongDescription(double value, int userLevel) const
{
    return Describe(*this, value, userLevel, LongDescription);
}

} // namespace Corvane
