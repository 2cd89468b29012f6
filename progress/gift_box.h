#pragma once

#include "core/content/config_row.h"

/// The box that comes with a list of items and counts, the last one when there are several; -1 for none.
int boxAmong(const Config::Lists& rewards);
