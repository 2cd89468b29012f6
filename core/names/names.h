#pragma once

#include <string_view>

/// Whether a name shows nothing: it is empty, or all of its signs are spaces or have no look of their own. The client
/// and the local server refuse the same ones.
bool isBlank(std::string_view name);
