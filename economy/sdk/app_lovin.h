#pragma once

#include <functional>
#include <string>

/// Films of an advert network that bring a gift when they were watched to their end. The phone plays them.
namespace SDK::AppLovin {

using Listener = std::function<void(bool ready)>;

void Init();
/// Lets the network load its first film.
void InitSdk();
/// The number under which this build shows films.
std::string Unit();

/// A film is loaded and can be shown.
bool IsReady();
/// Hears of every change. One listener for each key.
void ADListener(const std::string& key, Listener listener);

/// `id` is a row of the table of rewards. Without a film nothing happens.
void ShowAD(int id);

}  // namespace SDK::AppLovin
