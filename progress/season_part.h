#pragma once

#include <cstdint>
#include <functional>

#include "core/content/data_manager.h"
#include "core/hub/part_base.h"
#include "protocol/account/season.pb.h"

/// The running season of ranked play: how far the player has come in it and in the one before, and when it ends. It
/// notices by itself that a new one has begun.
class SeasonPart final : public PartBase {
  public:
    using Done = std::function<void(bool)>;
    using Ranks = google::protobuf::RepeatedPtrField<Season::UserSeasonRank>;

    static SeasonPart& ins();

    int seasonId = 1;
    /// The prize of the season before has been taken.
    bool isReceived = true;
    /// The highest experience of the season before, and of this one.
    int lastExp = 0, latestExp = 0;
    /// The next season's start by the server's clock: in seconds, and in nanoseconds.
    std::int64_t NextStart = 0, seasontime = 0;
    /// What the player has gained in this season, for the leaderboards.
    std::int64_t lastestCoin = 0, LatestCharm = 0, LatestWealth = 0;

    /// Listens from now on.
    void InitData();
    /// Asks the server; `finish` runs once, with false when an answer is missing.
    void Init(Done finish);
    void OnPartEvent(PartEvent e, const engine::Data& data) override;

    /// Raises the highest experience; it never falls before the season's end.
    void ChageExp(int exp);
    /// The season before has left a prize that was not taken.
    bool prizeWaits() const { return !isReceived && lastExp > 0; }
    /// Shows the prize of the season before, if one waits.
    void CheckReawrd();
    /// Takes that prize, which holds a chest or none (-1). `func` hears whether it is gone from the server's hands.
    void ReciveReward(int boxid, Done func);
    /// The best players of the season before; none when nobody answered.
    void GetSeasonRank(std::function<void(std::shared_ptr<const Ranks>)> func);
    /// The packs that this season ends with, one for each big tier: the table's rows take turns.
    DataManager::Row<Config::data_13_SeasonReward> rewards() const;

  private:
    void take(const Season::GameSeasonRcd& record);
    void setHighest(int exp);
    /// Watches for the season's end.
    void on_init();
    /// Loads the season, and announces it if it is another one.
    void reload();
};
