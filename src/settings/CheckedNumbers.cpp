/*
 * Finds numbers outside their range by walking the fields of an object's class and its bases. A
 * range is looked up by the class that declares the field and the field's name; without one, the
 * number must not be negative. A single number that equals its class's default is let through, for
 * which NumberCheck makes one fresh object per type and keeps it.
 */
#include "settings/CheckedNumbers.h"

#include "engine/data/Format.h"

#include <map>

namespace Corvane {

namespace {

using Ranges = std::map<std::pair<std::type_index, std::string_view>, NumberRange>;

Ranges& All()
{
    static Ranges all; // on first use: classes register before main()
    return all;
}

std::optional<double> NumberIn(const eng::ValueType& type, const void* value)
{
    if (type.kind == eng::ValueType::Kind::Integer)
        return static_cast<double>(static_cast<const eng::IntegerValue&>(type).get(value));
    if (type.kind == eng::ValueType::Kind::Float)
        return static_cast<const eng::FloatValue&>(type).get(value);
    // No number, as for a text: the callers skip it. A 0 is still a value, since they test whether
    // there is one.
    return {};
}

std::string MistakeOf(double number, NumberRange range)
{
    const std::string is = eng::format("is {0}", number);
    switch (range) {
    case NumberRange::Positive:
        // The tests ask for what is right, so NaN fails each of them. For a share, 0 and 1 pass
        // and 1.5 doesn't.
        return number > 0 ? "" : is + ": it must be more than 0";
    case NumberRange::Share:
        return number >= 0 && number <= 1 ? "" : is + ": it is a share, from 0 to 1";
    default:
        return number >= 0 ? "" : is + ": it can't be below 0";
    }
}

} // namespace

void RegisterRange(std::type_index type, std::string_view member, NumberRange range)
{
    // The first range for a member stays; a later one is ignored. The name is kept as a view and
    // must outlive the map.
    All().emplace(std::pair(type, member), range);
}

std::vector<NumberCheck::Mistake> NumberCheck::MistakesIn(const eng::TypedObject& object)
{
    std::vector<Mistake> mistakes;
    for (const eng::Type* part = object.type; part; part = part->base)
        for (const eng::Field& field : part->fields) {
            // Looks under the declaring class, so a range that an heir registers for an inherited
            // member is not found.
            const auto told = All().find({part->index, field.name});
            const auto range = told == All().end() ? NumberRange::NotNegative : told->second;
            const void* value = field.in(object.type->upTo(*part, object.object));
            if (range == NumberRange::AnySign)
                continue;
            const eng::ValueType& type = field.type();
            if (type.kind == eng::ValueType::Kind::List) {
                const auto& list = static_cast<const eng::ListValue&>(type);
                // Elements are judged one by one and have no default to excuse them: {3, -1} gives
                // a mistake for "[1]" even if the class writes that list itself.
                for (size_t i = 0; i < list.size(value); ++i)
                    if (const auto number = NumberIn(list.element(), list.at(value, i)))
                        if (const std::string mistake = MistakeOf(*number, range); !mistake.empty())
                            mistakes.push_back(
                                {std::string(field.name) + "[" + std::to_string(i) + "]", mistake});
            } else if (const auto number = NumberIn(type, value)) {
                // With a default of -1, an unchanged -1 passes and -2 is told. The default is
                // asked for last, so an object is made only once a number is out of range. If
                // there is no default, the mistake counts.
                if (const std::string mistake = MistakeOf(*number, range);
                    !mistake.empty() && number != DefaultOf(*object.type, *part, field))
                    mistakes.push_back({std::string(field.name), mistake});
            }
        }
    return mistakes;
}

/// What a class writes itself is meant: -1 for "none".
std::optional<double> NumberCheck::DefaultOf(
    const eng::Type& type, const eng::Type& part, const eng::Field& field)
{
    // A type that can't be made has no defaults to compare with.
    if (!type.make)
        return {};
    // Kept by the object's full type, not by the declaring part, because an heir's constructor may
    // set another default for an inherited member.
    std::shared_ptr<void>& fresh = m_Fresh[&type];
    if (!fresh)
        fresh = {type.make(), type.destroy};
    return NumberIn(field.type(), field.in(type.upTo(part, fresh.get())));
}

} // namespace Corvane
