#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "protocol/account/sso.pb.h"

/// The player who is signed in: who he is, what he owns, and what he changes about himself. Filled by each answer to a
/// sign-in; his record is shared, so whoever holds it sees every change.
class UserPart {
  public:
    using Done = std::function<void(bool)>;

    static inline std::int64_t Uid = 0;
    static inline std::string access_token;
    static inline Sso::TokenInfo refresh_token, tcp_token;
    static inline std::string encrypted_key;
    static inline bool has_profile = false;
    static inline std::shared_ptr<Common::UserInfo> userinfo;
    static inline Sso::LoginMethodType login_method = Sso::LmtUnkonwn;
    static inline int RenamerCount = 0, RenamerCost = 0;
    /// How often a sign-in has told everything about him, balances included.
    static inline int SignIns = 0;

    // Setting another value than the stored one raises its part event.
    static std::string Name();
    static void Name(const std::string& value);
    static int Coin();
    static void Coin(int value);
    static int Diamond();
    static void Diamond(int value);
    static double XCoin();
    static void XCoin(double value);
    static int EXP();
    /// Never stored below 0.
    static void EXP(int value);
    static std::int64_t Charm();
    static void Charm(std::int64_t value);
    static std::int64_t Wealth();
    static void Wealth(std::int64_t value);
    static int STAR();
    /// The highest tier that his experience reaches; -1 below the first.
    static int Level();
    static bool isNovice();

    /// False when the answer is a refusal, which changes nothing.
    static bool InitUser(const std::shared_ptr<Sso::SignInResponse>& data);
    /// Signs in again for fresh tokens and balances.
    static void RefreshUserInfo(Done func = {});
    /// Asks until it knows what renaming costs.
    static void InitRnamerInfo(std::function<void()> finish);

    static void update_userinfo(Done func = {});
    static void SetGameDoll(int id, Done func = {});
    static void SetFragment(int id, Done func = {});
    static void SetGender(int id, Done func = {});
    static void SetAvatar(const std::string& icon);
    static void Renamer(const std::string& name, Done func = {});

  private:
    /// Throws before the first sign-in.
    static Common::UserInfo& record();
};
