#pragma once

namespace localserver {

/// A socket for clients of this machine. Port 0 takes any free one, and names it. Throws when the port is taken.
int listenOn(int& port);

}  // namespace localserver
