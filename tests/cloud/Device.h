#pragma once

#include "designer/TemporaryFolder.h"
#include "play/Player.h"
#include "web/TestServer.h"

namespace Corvane {

/// One of a player's devices. Each `Device` on the same folder is its next start.
struct Device : Player {
    explicit Device(const TemporaryFolder& folder)
        : Player(Phone{.SaveFolder = folder.Path(),
              .Reach = eng::Reach::ThisMachine,
              .BeforeFrame = &TestServer::LetAnswersCome})
    {
        WaitForFirstScenery();
    }
};

} // namespace Corvane
