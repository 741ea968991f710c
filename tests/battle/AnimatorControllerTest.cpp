/*
 * Plays animation settings on a small puppet and reads the state its animator ends up in. Each
 * setting is bound to a parameter of the plan below, and the plan turns the parameters into a
 * change of state, so the state's name tells what the controller has set. The plan and the
 * template are written as files first and then loaded like any other asset.
 */
#include "battle/agents/AnimatorController.h"

#include "battle/BattleFixture.h"
#include "battle/agents/AnimationSetting.h"
#include "engine/assets/Asset.h"

namespace Corvane {
namespace {

// Order matters here: a Strike with Variant 1 and Element 3 fits both of the first changes, so the
// narrower one stands above the other. Neither has a "from", so they work out of other states too,
// while the remaining three start at Stands, where a new puppet begins.
constexpr const char* Plan = R"(<Animator>
  <trigger name="Strike"/> <int name="Variant"/> <int name="Element"/>
  <bool name="Tired"/> <float name="Joy"/> <int name="Coins"/>
  <state name="Stands"/> <state name="StrikesLow"/> <state name="StrikesHigh"/>
  <state name="Sits"/> <state name="Sings"/> <state name="Counts"/>
  <change to="StrikesHigh" when="Strike and Variant = 1 and Element = 3"/>
  <change to="StrikesLow" when="Strike"/>
  <change from="Stands" to="Sits" when="Tired"/>
  <change from="Stands" to="Sings" when="Joy > 0.5"/>
  <change from="Stands" to="Counts" when="Coins = 2"/>
</Animator>)";

struct AnimatorControllerTest : BattleFixture {
    template <class T> T& AddAnimation(const char* parameter)
    {
        auto& animation = Game.Add<T>(parameter);
        animation.ParameterName = parameter;
        animation.Initialize();
        return animation;
    }
    AnimatorController& MakePuppet()
    {
        Write("animators/Puppet.xml", Plan);
        Write("templates/Puppet.xml", R"(
<object id="self"><Animator plan="animators/Puppet"/><AnimatorController m_Animator="#self"/></object>)");
        const auto puppet = eng::load<AnimatorController>("templates/Puppet");
        while (puppet.state() == eng::AssetState::Running)
            Game.Advance(0.02);
        // A new copy for each call, so no case starts in the state where the last one ended.
        return eng::copy(*puppet);
    }
    std::string StateOf(const AnimatorController& puppet)
    {
        // The animator needs some time to take a change, so the state is read a moment after the
        // play.
        Game.Advance(0.05);
        return puppet.get<eng::Animator>()->stateName();
    }
};

TEST_F(AnimatorControllerTest, SetsTheParameterOfEachKindOfAnimation)
{
    auto& strike = AddAnimation<AnimationTriggerSetting>("Strike");
    strike.VariantParameter = AddAnimation<AnimationIntSetting>("Variant");
    strike.ElementParameter = AddAnimation<AnimationIntSetting>("Element");
    const auto& tired = AddAnimation<AnimationBoolSetting>("Tired");
    auto& joy = AddAnimation<AnimationFloatSetting>("Joy");
    joy.Value = 0.7f;
    auto& coins = AddAnimation<AnimationIntSetting>("Coins");
    coins.Value = 2;
    struct Case {
        const AnimationSetting& Animation;
        ValueHolder Values;
        const char* State;
    };
    // Tired gets its value with the call, while Joy and Coins take theirs from the settings: 0.7
    // is above 0.5, and 2 is the number Counts waits for. A strike without an Element misses the 3
    // and falls to StrikesLow.
    const Case cases[] = {
        {strike, {.Variant = 1, .Element = 3}, "StrikesHigh"},
        {strike, {.Variant = 1}, "StrikesLow"},
        {tired, {.BoolValue = true}, "Sits"},
        {tired, {}, "Stands"},
        {joy, {}, "Sings"},
        {coins, {}, "Counts"},
    };
    for (const Case& c : cases) {
        AnimatorController& puppet = MakePuppet();
        puppet.Play(c.Animation, c.Values);
        EXPECT_EQ(StateOf(puppet), c.State);
    }
}

TEST_F(AnimatorControllerTest, LeavesAnAnimationThatPlaysAlready)
{
    auto& strike = AddAnimation<AnimationTriggerSetting>("Strike");
    strike.VariantParameter = AddAnimation<AnimationIntSetting>("Variant");
    strike.ElementParameter = AddAnimation<AnimationIntSetting>("Element");
    strike.CheckClipIsPlaying = "StrikesLow";
    AnimatorController& puppet = MakePuppet();
    puppet.Play(strike);
    EXPECT_EQ(StateOf(puppet), "StrikesLow");
    // These values would lead to StrikesHigh, but the clip named in CheckClipIsPlaying is on, so
    // the call changes nothing until Restart is asked for.
    puppet.Play(strike, {.Variant = 1, .Element = 3});
    EXPECT_EQ(StateOf(puppet), "StrikesLow");
    puppet.Play(strike, {.Variant = 1, .Element = 3}, AnimatorController::IfPlaying::Restart);
    EXPECT_EQ(StateOf(puppet), "StrikesHigh");
}

} // namespace
} // namespace Corvane
