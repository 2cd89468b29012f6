#pragma once

#include "app/client_options.h"

/// Runs the game until its window is closed, or until the wanted picture is taken. The process's exit code.
int runClient(const ClientOptions& options);
