/*
 * Checks AnimationHandler on a chest whose lid is moved by one-second clips. The fixture puts the
 * handler, a clip player and a bell on the same object, and the lid's x shows how far a clip has
 * come. Tests move the engine on by frames of an eighth of a second, then look at x, at the bell
 * and at whether the returned task is still pending.
 */
#include "core/ui/AnimationHandler.h"

#include "engine/app/Engine.h"

#include <gtest/gtest.h>

using namespace Corvane;

namespace {

/// Rings when the clip beside it says so.
class LidBell final : public eng::Component {
    DESCRIBED(LidBell, eng::Component)
public:
    // Lets the clip's event find the method by its name.
    BINDABLE(Ring)
    int Rings = 0;

private:
    void Ring() { ++Rings; }
};

/// A chest whose lid moves along x: by 10 within a second, or for ever in a loop.
struct AnimationHandlerTest : testing::Test {
    // Declared first, because the objects below are created within it.
    eng::Engine Engine{{}};
    eng::Object& Chest = eng::create("chest");
    eng::Object& Lid = eng::create("lid", &Chest);
    LidBell& Bell = Chest.add<LidBell>();
    eng::ClipPlayer& Player = Chest.add<eng::ClipPlayer>();
    AnimationHandler& Animation = Chest.add<AnimationHandler>();
    eng::AssetRef<eng::Clip> Open = Read("open", "Once"), Shake = Read("shake", "Loop");

    static eng::AssetRef<eng::Clip> Read(const std::string& name, const std::string& wrap)
    {
        // The lid moves evenly, so x is ten times the seconds played. The event at 0.3 falls
        // between the second frame, at 0.25, and the third, at 0.375.
        return eng::readClip("<Clip seconds='1' wrap='" + wrap + R"('>
            <event time="0.3" call="Ring"/>
            <move object="lid" property="position">
                <key time="0" value="0 0 0"/> <key time="1" value="10 0 0" ease="Linear"/>
            </move></Clip>)",
            "clips/" + name + ".xml");
    }
    void Advance(int frames)
    {
        // Four frames are exactly half a second, so the tests can compare x with == and need no
        // tolerance.
        for (; frames > 0; --frames)
            Engine.advance(0.125); // exact in binary
    }
    float X() const { return Lid.localPosition().x; }
};

} // namespace

TEST_F(AnimationHandlerTest, PlaysInPausesOnTheRealClock)
{
    // The game's clock stands still, so a clip that follows it stays at 0 and its task stays
    // pending.
    eng::Time::current().setScale(0);
    Advance(1);
    const eng::Task<> game = Animation.PlayAnimationAsync(Open);
    Advance(10);
    EXPECT_TRUE(game.pending());
    EXPECT_EQ(X(), 0);
    Animation.Stop();

    // The second round shows that a finished clip can be rewound and played again.
    for (int round = 0; round < 2; ++round) {
        Animation.ResetToStart(Open);
        const eng::Task<> real = Animation.PlayAnimationAsync(Open, eng::Clock::Real);
        Advance(4);
        EXPECT_EQ(X(), 5);
        EXPECT_TRUE(real.pending());
        Advance(4);
        EXPECT_EQ(X(), 10);
        EXPECT_FALSE(real.pending());
    }
    // One for each round; the clip on the halted clock never got as far as the event.
    EXPECT_EQ(Bell.Rings, 2) << "what the clip calls on its way";
}

TEST_F(AnimationHandlerTest, LoopsUntilSwitchedOff)
{
    const eng::Task<> shaking = Animation.PlayAnimationAsync(Shake, eng::Clock::Real);
    // One and a half seconds: the loop is halfway through its second round.
    Advance(12);
    EXPECT_EQ(X(), 5);
    // A loop has no end of its own, so switching it off has to finish the task, or whoever awaits
    // it would wait for ever.
    Chest.setActive(false);
    Advance(1);
    EXPECT_FALSE(shaking.pending());
    EXPECT_FALSE(Animation.PlayAnimationAsync(Shake).pending()) << "an inactive one plays nothing";
}

TEST_F(AnimationHandlerTest, PosesAlsoWhileSwitchedOff)
{
    Player.setDefaultClip(Open);
    Animation.PlayAnimation();
    // No frame passes in this test, so poses have to take effect at once.
    Animation.SetToPosition(0.5f);
    EXPECT_EQ(X(), 5);
    EXPECT_FALSE(Animation.IsPlaying());
    Chest.setActive(false);
    Animation.ResetToEnd(Shake);
    EXPECT_EQ(X(), 10);
    // The chest is still inactive here, yet an empty clip is an error and not simply ignored.
    EXPECT_THROW(Animation.PlayAnimation(eng::AssetRef<eng::Clip>()), eng::Error);
}
