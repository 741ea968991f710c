#pragma once

#include "TestFolder.h"
#include "play/Player.h"
#include "web/TestServer.h"

namespace Corvane {

/// One of a player's devices. Each `Device` on the same folder is its next start.
struct Device : Player {
    explicit Device(const TestFolder& folder)
        : Player(Phone{.SaveFolder = folder.Path(),
              .Reach = eng::Reach::ThisMachine,
              .BeforeFrame = &TestServer::LetAnswersCome})
    {
        WaitForFirstScenery();
    }
};

} // namespace Corvane
