#pragma once

/// A client without its scenes: the whole session of a match, with its socket, on the silent view. A random player sits
/// at it. Beside what every stepped client knows it understands
///
///     sign-in UID TOKEN PORT    connects to the game server
///     seed NUMBER    decides all that the player does from now on
///     play SECONDS    a frame, and a look of the player; answers "still" when nothing moves on his board, "busy", or
///                     "out" when he is in no match
///     board    the tiles alone, as "match" describes them
///     round    its number, and the uid of the player on turn
///     entered    how often the client has asked for the match's whole state
///     log on|off    writes everything to the standard error
int runHeadlessClient();
