#include "play/Ledger.h"

#include "core/ZipHelper.h"
#include "inventory/IItemSettings.h"
#include "settings/SettingsManager.h"

#include <algorithm>
#include <fstream>

namespace Corvane {

namespace {

/// They tell what happened, and neither what is owned nor what was taken.
constexpr std::string_view Chronicles[]
    = {"Time", "Statistics", "Bestiary", "Notif", "DevNotif", "UserSegmentation", "NewNotification", "Tutor"};
constexpr std::string_view EndsWithItsFeast = "Pies"; // they are points
constexpr std::string_view Gems = "GemInv";
constexpr std::string_view Passes = "VipPassInv"; // one that ends also takes back what it has lent
constexpr std::string_view Stacks[] = {"CurrencyInv", "ChestInv", "TokenInv", "CardInv"};

template <class List> bool IsAmong(const List& list, std::string_view key)
{
    return std::ranges::find(list, key) != std::end(list);
}

/// Of one item.
struct Holding {
    int64_t Count = 0;
    int64_t Level = 0; // and whatever else its records have numbers for, all in one
};
using Kind = std::pair<std::string, std::string>; // an item's id and, if each piece has its own, the rarity's
using Holdings = std::map<Kind, Holding>;

Holdings HoldingsOf(std::string_view key, const eng::Json& module)
{
    Holdings holdings;
    if (!module.isObject()) // there was none
        return holdings;
    for (const auto& [name, list] : module.members())
        if (list.isList())
            for (const eng::Json& item : list.items()) {
                if (!item.isObject() || !item.find("Sid") || !item.find("ID"))
                    continue;
                const eng::Json& numbers = item["ID"];
                const int64_t second = numbers["y"].asInteger();
                const bool isStack = IsAmong(Stacks, key);
                const eng::Json* rarity = item.find("Rid");
                Holding& holding
                    = holdings[{item["Sid"]["I"].asText(), rarity ? (*rarity)["I"].asText() : ""}];
                holding.Count += isStack ? second : 1;
                holding.Level += (isStack ? 0 : second) + numbers["z"].asInteger() + numbers["w"].asInteger();
            }
    return holdings;
}

std::string NameOf(const std::string& item)
{
    ItemSettingsID id;
    id.setText(item);
    return id.IsValid() ? id.ToString() : item;
}

} // namespace

std::string Ledger::Look()
{
    std::ifstream file(m_File);
    std::string text(std::istreambuf_iterator(file), {});
    if (text == m_Text)
        return "";
    const bool isFirst = m_Text.empty();
    m_Text = std::move(text);
    std::string paid;
    bool hasMore = isFirst; // of anything but what was paid
    const eng::Json document = eng::Json::parse(m_Text);
    for (const auto& [key, entry] : document.members()) {
        if (!entry.isObject() || !entry.find("D") || m_Modules[key].Packed == entry["D"].asText())
            continue;
        Module& module = m_Modules[key];
        module.Packed = entry["D"].asText();
        const eng::Json before = std::exchange(module.Content,
            module.Packed.empty() ? eng::Json() : eng::Json::parse(ZipHelper::Decompress(module.Packed)));
        const Holdings old = HoldingsOf(key, before);
        Holdings now = HoldingsOf(key, module.Content);
        for (const auto& [kind, holding] : old)
            now.try_emplace(kind); // it is gone
        const bool isGamble = key == Gems && std::exchange(m_AreGemsGambled, false);
        bool isCounted = false, hasRisen = false;
        for (const auto& [kind, holding] : now) {
            const auto known = old.find(kind);
            const int64_t change = holding.Count - (known == old.end() ? 0 : known->second.Count);
            isCounted |= change != 0;
            hasRisen |= known != old.end() && holding.Level != known->second.Level
                && (change == 0 || IsAmong(Stacks, key));
            hasMore |= change > 0 || (change < 0 && key == Passes);
            if (const std::string name = NameOf(kind.first);
                change < 0 && !isGamble && name != EndsWithItsFeast)
                paid += name + " " + std::to_string(change) + ", ";
        }
        hasMore |= (hasRisen || !isCounted) && !IsAmong(Chronicles, key);
    }
    return hasMore || paid.empty() ? "" : "is paid for nothing: " + paid;
}

} // namespace Corvane
