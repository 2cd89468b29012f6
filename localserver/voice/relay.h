#pragma once

#include <atomic>
#include <functional>
#include <list>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "localserver/base/voices.h"
#include "localserver/game/connection.h"
#include "protocol/social/voice.pb.h"

namespace localserver {

/// Carries voices and texts between those who are in one room. It has a thread and a lock of its own and never waits
/// for the world, so that no write to the database makes a voice stutter.
class VoiceRelay final : public Voices {
  public:
    /// Port 0 takes any free one.
    explicit VoiceRelay(int port);
    ~VoiceRelay() override;

    int port() const { return port_; }

    /// Lets those in who may be where they want to, and sends the others away. They wait for this.
    void admit(const std::function<bool(const Voice::Login&)>& mayEnter);

    void tell(const std::string& room, std::int64_t uid, const std::string& text) override;
    void seat(const std::string& room, std::int64_t uid, const std::string& name) override;
    void remove(const std::string& room, std::int64_t uid) override;

  private:
    struct Member {
        Member(int socket, std::uint64_t own) : connection(socket), number(own) {}

        Connection connection;
        const std::uint64_t number;
        /// Both are empty until he has been let in, and after he has left.
        std::string room;
        Voice::User user;
        /// The stream that he publishes, and those that he plays. He may say so before he has been let in.
        std::string stream;
        std::set<std::string> plays;

        bool speaks() const;
    };
    struct Waiting {
        std::uint64_t member;
        Voice::Login login;
    };

    void run();
    void poll();
    void accept();
    void handle(Member& member, const Voice::ToServer& message);
    void enter(Member& member, const Voice::Login& login);
    void leave(Member& member);
    void play(Member& member, const Voice::Play& wanted);
    void announceStream(Member& member, bool running);
    Voice::Text textOf(const Voice::User& sender, const std::string& text);
    /// To all in the room but that one; with a stream's name only to those who play it.
    void sendToOthers(const std::string& room, const Voice::User& but, const Voice::ToClient& message,
                      const std::string& stream = "");

    int port_;
    const int listener_;
    std::mutex lock_;
    /// Only the thread takes members out.
    std::list<Member> members_;
    std::vector<Waiting> waiting_;
    /// Who is there without a connection, by room.
    std::map<std::string, std::vector<Voice::User>> seated_;
    std::uint64_t last_member_ = 0, last_text_ = 0;
    std::atomic<bool> stopping_ = false;
    std::thread thread_;
};

}  // namespace localserver
