#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <string>

#include "board/rules/board.h"
#include "protocol/match/vex_match3.pb.h"

/// What tests that play the client from outside may ask and do, beside the engine's own commands.
///
///     scene    the open scene; "" until the start-up is through
///     uid    of the player; 0 until he is signed in
///     owns    the player's record, as the client believes
///     voice    the kind of the room that hears his microphone, or "nowhere"; "" while it is closed
///     match    the board's tiles and what every player has; "" while there is none or something moves on it
///     turn    "own" when the player may move, else "other"
///     result    "yes" when the match's result is shown
///     define ID    a value of the table of defaults
///     swipe X Y DX DY    drags a finger from this cell of the board over its neighbour
///     click PATH    in the middle of a node below the scene's canvas
///     find-match SEATS    what the lobby's button does
///     language INDEX    what the settings' button does
///     texts    all that can be read on the screen
void addTestCommands();

/// Nothing moves on the own board, and no message waits for it.
bool matchIsStill();

/// A match as it must look on every client and on the server: the tiles, and what each player has.
std::string describeMatch(const Game::board& board,
                          const google::protobuf::RepeatedPtrField<VexMatch3::PlayerInfo>& players);
