#pragma once

#include "engine/core/enum_names.h"

// How much the framework tells about its work.
ENUM(LogLevel, None, ErrorOnly, Standard, Verbose);
