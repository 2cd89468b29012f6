#pragma once

#include <google/protobuf/message.h>

#include <algorithm>
#include <functional>
#include <map>
#include <mutex>
#include <random>
#include <set>

#include "localserver/base/clock.h"
#include "localserver/base/database.h"
#include "localserver/base/tables.h"
#include "localserver/base/tokens.h"
#include "protocol/common/common.pb.h"
#include "protocol/common/common_rsp.pb.h"

namespace localserver {

using CommonRsp::RetCode;

struct Frame;
class Halls;
class Matches;
class Voices;

/// What all services share. Everybody who uses it holds its lock; the lobby's calls and the game server do so for the
/// time of one request.
struct World {
    World(const std::string& data_folder, const std::string& tables_folder, Clock clock);

    std::mutex mutex;
    Database database;
    Tables tables;
    Tokens tokens;
    std::map<std::string, std::string> configurations;  // what clients can ask for by name, as JSON
    std::string file_host;                              // the address of tables and pictures; ends in a slash
    const Clock clock;
    std::mt19937_64 random{std::random_device{}()};

    /// The game server's socket. What is said to a player who is not connected is lost.
    using Message = google::protobuf::Message;
    std::function<void(std::int64_t uid, Common::Cmd command, const Message& message)> push;
    std::function<void(std::int64_t uid, const Frame& request, Common::Cmd command, const Message& message)> reply;
    std::function<bool(std::int64_t uid)> connected;
    Matches* matches = nullptr;
    Halls* halls = nullptr;
    Voices* voices = nullptr;
    /// Who came or bought something: there may be deliveries to tell him of.
    std::set<std::int64_t> expectant;

    std::int64_t seconds() const { return clock() / 1000; }
    /// For matches and for the lobby's rooms: voices know both by it. Stays new after a restart.
    std::int64_t newRoomId() { return last_room_ = std::max(last_room_ + 1, clock()); }
    /// Both included.
    int draw(int low, int high) { return std::uniform_int_distribution(low, high)(random); }

  private:
    std::int64_t last_room_ = 0;
};

void log(const std::string& line);

}  // namespace localserver
