#pragma once

#include <string>

/// Links by which the player invites friends. The phone makes them, and knows by whose link it got the game.
namespace SDK::Firebase {

/// Empty until there are any.
inline std::string shortLink, longLink;

/// Also asks by whose link the game was installed.
void Init();
/// Makes sure that the signed-in player has his links. Without a code there are none.
void CreateLink(const std::string& ownInviteCode);
/// The code of the friend by whose link the game was installed, or "".
std::string InviteCode();

}  // namespace SDK::Firebase

namespace SDK {

/// Hands the link to another program of the phone.
void ShareOnFaceBook();
void ShareOnWhatsApp();

}  // namespace SDK
