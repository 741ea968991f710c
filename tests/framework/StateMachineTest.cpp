/*
 * Moves a state machine through two logging states, by order and by class, and checks that refused
 * moves and a failing state leave it usable.
 */
#include "framework/StateMachineController.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

std::string s_Seen;

struct Gift : Locatable {
    int Size = 0;
};

// The letter makes each phase a type of its own, which SwitchState and GetState need to tell them
// apart.
template <char Name> class Phase final : public BaseState {
public:
    bool Fails = false;

private:
    void Start(const DependencyLocator&) override { s_Seen += std::string("start") + Name + " "; }
    void Enter(const DependencyLocator& data) override
    {
        const Gift* gift = data.Get<Gift>();
        s_Seen += std::string("enter") + Name + (gift ? std::to_string(gift->Size) : "") + " ";
        // Thrown after logging, so a failed entry still shows in the log.
        if (Fails)
            throw eng::Error(eng::ErrorKind::InvalidState, "no entry");
    }
    void Exit() override { s_Seen += std::string("exit") + Name + " "; }
};

TEST(StateMachineController, MovesInOrderOrByClassAndSurvivesRefusals)
{
    s_Seen.clear();
    Context context;
    DependencyLocator services;
    context.SetServices(&services);
    StateMachineController machine(context, "test");
    std::vector<std::unique_ptr<BaseState>> states;
    states.push_back(std::make_unique<Phase<'a'>>());
    states.push_back(std::make_unique<Phase<'b'>>());
    EXPECT_FALSE(machine.Initialize(std::move(states)).pending());

    machine.Start();
    Gift gift;
    gift.Size = 3;
    // The gift travels with this one move: "enterb3" has its size, while the later "entera" has no
    // number.
    machine.NextState({&gift});
    machine.SwitchState<Phase<'b'>>(); // refused: it is entered already
    // No state of class c was given to the machine, so it stays in b and returns that.
    EXPECT_EQ(machine.SwitchState<Phase<'c'>>(), machine.GetState<Phase<'b'>>());
    machine.NextState(); // round to the first
    // Both states are started before the first is entered, and the refused moves leave no trace.
    EXPECT_EQ(s_Seen, "starta startb entera exita enterb3 exitb entera ");

    machine.GetState<Phase<'b'>>()->Fails = true;
    // The error doesn't get out, and b is the current state even though entering it failed.
    EXPECT_EQ(machine.NextState(), machine.GetState<Phase<'b'>>());
    machine.Finish();
    EXPECT_EQ(machine.CurrentState(), nullptr);
}

} // namespace
} // namespace Corvane
