#pragma once

#include <map>
#include <string>

namespace Common {
class DeliveryMsg;
}

/// Tells the attribution service what the player does, and the analytics service the same. Which event it is often
/// depends on how often it has happened: the device counts that, whoever plays on it.
namespace SDK::AppsFlyer {

/// Of a match, in events and counters.
inline const std::string TwoPlayers = "1v1Game", FourPlayers = "2v2Game", ForCoins = "Coin";

/// The phone's answers say nothing that the client needs.
void Init();
void LogEvent(const std::string& event, std::map<std::string, std::string> data = {});

/// After every sign-in; the first one counts as the registration.
void Login();
/// A step of the tutorial is done.
void Guide(int step);
/// A higher tier than ever before.
void UpdateExp();
void UnLock(int id);
/// The player takes the day's gift; turns the daily wheel.
void SignIn();
void TurnTable(bool free);

void MatchGame(const std::string& type);
void GamePlay(const std::string& type);
void PlayWithFriendStart();
void PlayWithFriendEnd();
void GameWin();
void GameLose();
/// In a match.
void UseProp();

void BuyProp();
void ExchangeCoin(int coin);
void GetFirstPay();
/// Something was bought for money.
void PayEvent(const Common::DeliveryMsg& msg);

void BingFacebook();
void BingGoogle();
/// Another player is followed.
void LikeInGameEnd();
void LikeInSocial();

}  // namespace SDK::AppsFlyer
