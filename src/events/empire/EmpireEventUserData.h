#pragma once

#include "engine/types/Described.h"

namespace Corvane {

/// How far the player has come at one place of the empire.
struct EmpireEventUserData {
    DESCRIBED(EmpireEventUserData)
    /// How many stages are won. One more than there are: the map has shown it. And before the first:
    static constexpr int Unseen = -2; // new on the map
    static constexpr int Seen = -1; // but never opened
    FIELD(int, m_Progress) = Unseen;
    FIELD(int, m_PointId) = -1; // on the map; -1: there was no room
    FIELD(int, m_StartingPlayerPower) = 0; // when the event began: growing stronger helps
};

} // namespace Corvane
