#pragma once

#include <string>

/// Fills in what the lower modules ask of those above them.
void fillLinks();
/// Looks for a match of so many players as soon as the lobby stands.
void askForMatchInLobby(int players);
/// Opens a panel then.
void openInLobby(const std::string& panel);
