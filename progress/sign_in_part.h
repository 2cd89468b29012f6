#pragma once

#include <functional>
#include <string>

#include "core/hub/part_base.h"

/// The daily gift: seven days, and then the first one again. The server keeps the record.
class SignInPart final : public PartBase {
  public:
    static SignInPart& ins();

    /// From now on every new day of the server is loaded.
    void InitData();
    void OnPartEvent(PartEvent e, const engine::Data& data) override;
    /// Asks until it is answered.
    void LoadSignInData(std::function<void()> func = {});

    /// Today's gift has been taken. A change raises CHANGE_SIGNINSTATE.
    bool SignedIn() const { return signedIn_; }
    void SignedIn(bool value);
    /// The last day taken, from 1; 0 before the first one.
    int SigninID = 0;

    /// The same, but never beyond the table's days.
    int ShowSignInDay() const;
    /// How a day's gift stands. Next is the one that comes tomorrow.
    enum class Gift { Taken, Open, Next, Locked };
    /// Of the day at this place of the table (from 0), which has that number.
    Gift giftOf(int place, int id) const;
    /// Hours, minutes and seconds to the server's next day.
    static std::string untilNextGift();
    /// Takes today's gift, which is that of a row of the table.
    void SignInDaily(int dataid, std::function<void(bool)> finish);

  private:
    SignInPart() = default;
    void log() const;

    bool signedIn_ = false;
};
