/*
 * Drives DamageNumbers frame by frame with a recorder in place of the real fly-over manager, and
 * checks which texts come out. The recorder has to be registered before Initialize gets the
 * context, because the numbers reach it as a service. Texts shown at a place in the world gather
 * in one list, which the test counts and then clears for its last part.
 */
#include "battle/effects/DamageNumbers.h"

#include "TestGame.h"
#include "ui/flyovers/FlyOverSetting.h"
#include "ui/flyovers/IFlyOverManager.h"

namespace Corvane {
namespace {

/// Remembers what was shown.
struct ShownTexts final : IFlyOverManager {
    std::vector<std::string> All;

    eng::Task<> ShowInUI(FlyOverSettingId, std::string text, eng::Vec3, FlyOverLook) override
    {
        All.push_back(text);
        return eng::finished();
    }
    eng::Task<> ShowInUI(FlyOverSettingId, std::string, eng::Vec2, FlyOverLook) override
    {
        return eng::finished();
    }
    eng::Task<> ShowMessageInUI(std::string, eng::Vec3) override { return eng::finished(); }
    void Hint(std::string) override { }
    void EndHint() override { }
    eng::Task<> AllocateCache() override { return eng::finished(); }
    void Clear(Cache) override { }
};

TEST(DamageNumbers, GatherHitsAndDontRepeatWords)
{
    TestGame game;
    const FlyOverSettingId kind(game.Add<FlyOverSetting>("Text").GetGuid());
    game.Settings<FlyOverSettingCollection>().EnemyHit = kind;
    ShownTexts texts;
    RuntimeDataDelivery services;
    services.Register(static_cast<IFlyOverManager&>(texts));
    Context context = game.Context;
    context.SetServices(&services);
    DamageNumbers numbers;
    numbers.Initialize(context);

    const eng::Vec3 here(0, 0, 10);
    // Ten hits of 5 make 50 damage. Five texts of 10 account for all of it, so each joins the hits
    // of two frames.
    for (int frame = 0; frame < 10; ++frame) { // a storm of shots upon two of them, for 0.2 s
        numbers.Add(1, here, 5, false);
        numbers.AddWord(2, here, kind, "Dodged!");
        numbers.OnUpdate(0.02f);
    }
    EXPECT_EQ(std::ranges::count(texts.All, "Dodged!"), 1);
    EXPECT_EQ(std::ranges::count(texts.All, "10"), 5);
    numbers.OnUpdate(0.5f);
    numbers.AddWord(2, here, kind, "Dodged!");
    numbers.OnUpdate(0.2f);
    EXPECT_EQ(std::ranges::count(texts.All, "Dodged!"), 2) << "the first has gone by now";

    texts.All.clear();
    // Damage and healing of one target before the same update stay apart and lose their sign; a
    // sum would read 69.
    numbers.Add(3, here, -26, false);
    numbers.Add(3, here, 95, false);
    numbers.OnUpdate(0.2f);
    EXPECT_EQ(texts.All, (std::vector<std::string>{"26", "95"})) << "a hit, and somebody who heals";
}

} // namespace
} // namespace Corvane
