#pragma once

#include "designer/TemporaryFolder.h"

using TestFolder = TemporaryFolder;
