/*
 * Picks one kind of list or owned part by number, empties it wherever it occurs while the settings
 * load, and lets random players tap through the game if the check finds no mistake. The same walk
 * over the fields both gathers the names to pick from and finds the parts to empty, so a name
 * means the same in both. The chosen name is shared through a file-wide variable, which has to be
 * set before the settings are loaded again.
 */
#include "play/EmptiedSettings.h"

#include "designer/SettingsCheck.h"
#include "designer/TemporaryFolder.h"
#include "engine/app/Engine.h"
#include "play/RandomPlayer.h"
#include "settings/BaseSettingsCollection.h"
#include "settings/SettingsManager.h"

#include <set>

namespace Corvane {
namespace {

using eng::ValueType;

/// Calls with each list and part that isn't empty, and with its name: "AwardSetting.Counts".
class Walk {
public:
    using Call = std::function<void(const std::string& name, const ValueType& type, void* value)>;
    explicit Walk(Call call)
        : m_Call(std::move(call))
    {
    }

    // Names come from the type that declares the field, not from the path to it, so a type used in
    // two places gives the same names in both.
    void Visit(const eng::Type& type, void* object) const
    {
        type.forEachField(object, [&](const eng::Field& field, void* part) {
            const std::string name = type.name + "." + std::string(field.name);
            if (field.name != "K") // children, which make the tree
                Visit(name, field.type(), field.in(part));
        });
    }

private:
    void Visit(const std::string& name, const ValueType& type, void* value) const
    {
        if (type.kind == ValueType::Kind::Record) {
            Visit(static_cast<const eng::RecordValue&>(type).type(), value);
        } else if (type.kind == ValueType::Kind::List) {
            const auto& list = static_cast<const eng::ListValue&>(type);
            // The elements go first, since the call may resize the list to 0. They keep the name
            // of the list.
            for (size_t i = 0; i < list.size(value); ++i)
                Visit(name, list.element(), list.at(value, i));
            if (list.size(value) > 0)
                m_Call(name, type, value);
        } else if (type.kind == ValueType::Kind::Owned) {
            const auto owned = static_cast<const eng::OwnedValue&>(type).get(value);
            if (!owned.object)
                return;
            // Likewise the inner parts come before the call, which may put null in place of this
            // object.
            Visit(*owned.type, owned.object);
            m_Call(name, type, value);
        }
    }

    const Call m_Call;
};

void VisitAll(SettingObject& settings, const Walk::Call& call)
{
    // The cast gives the start of the most derived object, whichever base the reference has.
    Walk(call).Visit(eng::typeOf(settings), dynamic_cast<void*>(&settings));
}

std::string NameOf(uint32_t kind)
{
    eng::Engine engine({});
    std::set<std::string> names;
    for (const SettingObject* settings : AllSettings(SettingsManager::LoadSetting()))
        VisitAll(const_cast<SettingObject&>(*settings),
            [&](const std::string& name, const ValueType&, void*) { names.insert(name); });
    SettingsManager::Unload();
    // The set is sorted and has no duplicates, so a number leads to the same name as long as the
    // settings stay the same. Numbers wrap around: with 200 names, 205 gives the one at index 5.
    return *std::next(names.begin(), kind % names.size());
}

std::string s_Emptied;

// Walk calls with lists and owned parts only, so whatever isn't a list here can be set to null.
void Empty(SettingObject& settings)
{
    VisitAll(settings, [](const std::string& name, const ValueType& type, void* value) {
        if (name != s_Emptied)
            return;
        if (type.kind == ValueType::Kind::List)
            static_cast<const eng::ListValue&>(type).resize(value, 0);
        else
            static_cast<const eng::OwnedValue&>(type).make(value, nullptr);
    });
}

std::vector<std::string> Check()
{
    eng::Engine engine({});
    std::vector<std::string> mistakes = LoadAndCheckSettings();
    SettingsManager::Unload();
    return mistakes;
}

} // namespace

void PlayWithEmptied(uint32_t kind, int taps)
{
    // Picked before Empty is subscribed, from settings that are still complete.
    s_Emptied = NameOf(kind);
    std::fprintf(stderr, "empty: %s\n", s_Emptied.c_str()); // the last word of a crash
    if (s_Emptied == "BaseCommandSetup.Condition")
        return; // then everybody has to update the game first
    // Has to come before Check, which loads the settings anew and so gets them emptied.
    const auto change = SettingsManager::BeforeInitialize().subscribe(&Empty);
    // A mistake that the check reports is a good end: the gap was noticed, and nobody has to play
    // with it.
    if (!Check().empty())
        return;
    for (const auto who : {RandomPlayer::Who::Anybody, RandomPlayer::Who::Beginner}) {
        const TemporaryFolder folder;
        RandomPlayer player(folder.Path(), kind, nullptr, who);
        for (int i = 0; i < taps; ++i)
            player.DoSomething();
        EXPECT_EQ(player.TakeFaults(), "") << s_Emptied;
    }
}

} // namespace Corvane
