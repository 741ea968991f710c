/*
 * Checks who hears a message, and in which order. Listeners append their letter to one shared
 * string, which Publish empties before it sends and returns afterwards. Subscriptions outlast a
 * test, so each test starts with Clear.
 */
#include "core/Messages.h"
#include "core/Locatable.h"

#include <gtest/gtest.h>

namespace Corvane {
namespace {

const MessageChannel<int> Waves("WAVES", 1);
std::string s_Heard;

struct Listener : Locatable {
    char Name = '?';
    Listener* Removes = nullptr;
    bool Fails = false;

    void OnWave(int)
    {
        s_Heard += Name;
        // This happens in the middle of a delivery: "c" hears first and removes "b", which is
        // next, so "b" must be left out of the same round.
        if (Removes)
            Messages::Unsubscribe(Waves, {Removes, &Listener::OnWave});
        // The letter is already written by now, so a listener that fails still shows in the
        // result.
        if (Fails)
            throw std::runtime_error("listener failed");
    }
    void Subscribe(char name)
    {
        Name = name;
        Messages::Subscribe(Waves, {this, &Listener::OnWave});
    }
};

std::string Publish()
{
    s_Heard.clear();
    Messages::Publish(Waves, 1);
    return s_Heard;
}

TEST(Messages, NewestHearFirstAndAFailureStopsNobody)
{
    Messages::Clear();
    EXPECT_EQ(Publish(), "");
    Listener a, b, c;
    a.Subscribe('a');
    b.Subscribe('b');
    b.Subscribe('b'); // an equal one isn't held twice
    c.Subscribe('c');
    c.Removes = &b;
    EXPECT_EQ(Publish(), "ca");
    a.Fails = true;
    // "b" was removed in the round before. Subscribed anew it is the newest, and so it comes ahead
    // of "c".
    b.Subscribe('b');
    c.Removes = nullptr;
    EXPECT_EQ(Publish(), "bca");
    EXPECT_EQ(Publish(), "bca") << "it may do better next time";
    {
        Listener gone;
        gone.Subscribe('g');
    }
    EXPECT_EQ(Publish(), "bca");
}

TEST(Messages, ANewListenerWhereADeadOneWasIsHeard)
{
    Messages::Clear();
    std::optional<Listener> listener;
    listener.emplace().Subscribe('a');
    // emplace destroys "a" and builds "b" in the same storage. If the address alone decided, "b"
    // would pass for the dead listener, which is already subscribed.
    listener.emplace().Subscribe('b'); // at the same address
    EXPECT_EQ(Publish(), "b");
}

TEST(Messages, NameAndNumberAreTheChannel)
{
    Messages::Clear();
    Listener a;
    a.Subscribe('a');
    s_Heard.clear();
    Messages::Publish(MessageChannel<int>("WAVES", 1), 1);
    Messages::Publish(MessageChannel<bool>("WAVES", 1), true); // another payload: nobody hears it
    Messages::Publish(MessageChannel<int>("WAVES", 2), 1);
    EXPECT_EQ(s_Heard, "a");
}

} // namespace
} // namespace Corvane
