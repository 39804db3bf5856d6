#pragma once

#include "game/core/TaskUtils.h"   // has moved there
