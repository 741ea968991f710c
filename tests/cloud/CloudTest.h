#pragma once

#include "cloud/CloudServer.h"
#include "cloud/OwnDevice.h"

namespace Corvane {

/// A cloud, and two devices of one player.
struct CloudTest : testing::Test {
    using Mood = TestServer::Mood;
    CloudServer server;
    TemporaryFolder phone, tablet;

    void SetUp() override
    {
        server.SetBootstrap(R"({"featureFlags": {"versioned_data": true}})"); // ask for all
        server.Join(phone.Path(), "anna-of-the-wall");
        server.Join(tablet.Path(), "anna-of-the-wall");
    }
};

} // namespace Corvane
