// What the session adds to protobuf: messages of a running match go out, come back from a mirror on the other end of a
// loopback connection, and reach their handler; beside it the same messages encoded and decoded with nothing around.
#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <stdexcept>
#include <thread>

#include "core/hub/frame_hub.h"
#include "core/tools/loger.h"
#include "engine/scene/world.h"
#include "net/socket/decode.h"
#include "net/socket/network_manager.h"
#include "net/socket/push_routes.h"
#include "protocol/match/vex_match3.pb.h"

namespace {

using HotFixProject::Manager::NetworkManager;
using nyFramework::ny_update;

/// Sends everything back as the server's answers to it.
class Mirror {
  public:
    Mirror() {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        if (bind(listener_, reinterpret_cast<sockaddr*>(&address), size) || listen(listener_, 1))
            throw std::runtime_error("no port to listen on");
        getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size);
        SocketClient::IP = "127.0.0.1";
        SocketClient::Port = ntohs(address.sin_port);
        thread_ = std::thread([this] { run(); });
    }
    ~Mirror() {
        thread_.join();
        close(listener_);
    }

  private:
    void run() const {
        const int client = accept(listener_, nullptr, nullptr);
        std::string bytes;
        char space[65536];
        for (ssize_t size; (size = recv(client, space, sizeof space, 0)) > 0;) {
            bytes.append(space, static_cast<std::size_t>(size));
            std::size_t done = 0;
            while (bytes.size() - done > SocketPackger::headSize) {
                char* frame = bytes.data() + done;
                const std::size_t length =
                    std::size_t{static_cast<unsigned char>(frame[0])} << 8 | static_cast<unsigned char>(frame[1]);
                if (bytes.size() - done < length) break;
                // The commands of requests and of their answers differ in the last byte.
                if (static_cast<unsigned char>(frame[7]) == (Common::KRoomSrvReq & 0xff)) frame[7]++;
                done += length;
            }
            if (send(client, bytes.data(), done, MSG_NOSIGNAL) < 0) break;
            bytes.erase(0, done);
        }
        close(client);
    }

    int listener_ = socket(AF_INET, SOCK_STREAM, 0);
    std::thread thread_;
};

/// The answer to a swap that clears two lines.
std::shared_ptr<VexMatch3::BlockChangeRsp> swap() {
    auto message = std::make_shared<VexMatch3::BlockChangeRsp>();
    for (int step = 0; step < 2; step++) {
        auto* result = message->add_block_match_result_list();
        for (int i = 0; i < 3; i++) {
            result->add_clear_black()->set_pos_x(i);
            result->add_new_black()->set_pos_x(i);
        }
    }
    message->mutable_cur_player()->set_score(60);
    return message;
}

/// The whole state of a match, as every round begins with it.
std::shared_ptr<VexMatch3::Match3Context> round() {
    auto message = std::make_shared<VexMatch3::Match3Context>();
    for (VexMatch3::BlockTable* table : {message->mutable_block_table(), message->mutable_prep_block_table()})
        for (int x = 0; x < 7; x++) {
            auto* column = table->add_block_data();
            for (int y = 0; y < 7; y++) column->add_block_list()->set_pos_y(y);
        }
    for (int i = 0; i < 4; i++) {
        auto* user = message->add_player_info_list()->mutable_usr_basic_info();
        user->set_uid(100000 + i);
        user->set_nick_name("a player's name");
    }
    return message;
}

template <class Message>
void bareProtobuf(benchmark::State& state, std::shared_ptr<Message> message) {
    for (auto _ : state) benchmark::DoNotOptimize(decode<Message>(message->SerializeAsString()));
    state.counters["bytes"] = static_cast<double>(message->ByteSizeLong());
}

/// Only the client's own frames count, not the way through the system and the mirror.
void session(benchmark::State& state, std::shared_ptr<google::protobuf::Message> message, GameCommon::Match3SEL cmd) {
    engine::World::reset();
    ny_update::make();
    Loger::isDebug = false;
    const Mirror mirror;
    int arrived = 0;
    PushRoutes::instance().onGame(cmd, [&](auto, const auto&, int) { arrived++; });
    NetworkManager::Init();

    using clock = std::chrono::steady_clock;
    constexpr int batch = 10;
    for (auto _ : state) {
        std::chrono::duration<double> spent{};
        const auto timed = [&](const auto& work) {
            const auto start = clock::now();
            work();
            spent += clock::now() - start;
        };
        const int before = arrived;
        timed([&] {
            for (int i = 0; i < batch; i++) NetworkManager::SendGameMsg(cmd, message);
        });
        while (arrived < before + batch) {
            timed([] { ny_update::Step(0); });
            std::this_thread::sleep_for(std::chrono::microseconds(100));
        }
        state.SetIterationTime(spent.count() / batch);
    }
    NetworkManager::OnDestroy();
}

BENCHMARK_CAPTURE(bareProtobuf, swap, swap());
BENCHMARK_CAPTURE(session, swap, swap(), GameCommon::MsBlockMoveRsp)->UseManualTime()->Iterations(2000);
BENCHMARK_CAPTURE(bareProtobuf, round, round());
BENCHMARK_CAPTURE(session, round, round(), GameCommon::MsRoundStartBrd)->UseManualTime()->Iterations(2000);

}  // namespace

BENCHMARK_MAIN();
