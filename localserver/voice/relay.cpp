/*
 * Passes presence, texts and sound packets between the members of a room. One thread polls the
 * listener and the connections, and handle turns their frames into messages for others or into a
 * waiting login. The game answers these logins through admit; until then a member has no room, and
 * what he says about streams is only remembered. The game's calls and the thread share members,
 * logins and seated users under one lock, which the helpers from accept onwards expect to be held
 * already.
 */
#include "localserver/voice/relay.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>

#include "localserver/base/clock.h"
#include "localserver/base/listener.h"

namespace localserver {
namespace {

constexpr int turn = 20;  // milliseconds until the thread looks around by itself
/// What is passed on must fit into a frame again.
constexpr size_t longest_text = 16000, longest_sound = 4000;
/// A name is made of a player's number. Until somebody is let in, he names those who can sit in one room.
constexpr size_t longest_stream = 32, most_streams = 500, most_early_streams = 9;

// User 42 publishes "sm_42". With a 64-bit number this has at most 23 characters, so it stays
// within longest_stream.
std::string streamOf(const Voice::User& user) {
    return "sm_" + user.id();
}

std::string frameOf(const Voice::ToClient& message) {
    return Frame{.body = message.SerializeAsString()}.bytes();
}

Voice::ToClient presence(const std::vector<Voice::User>& users, bool gone) {
    Voice::ToClient message;
    message.mutable_users()->set_gone(gone);
    message.mutable_users()->mutable_users()->Add(users.begin(), users.end());
    return message;
}

Voice::ToClient streamState(const std::string& stream, bool running, bool own) {
    Voice::ToClient message;
    message.mutable_stream()->set_id(stream);
    message.mutable_stream()->set_running(running);
    message.mutable_stream()->set_own(own);
    return message;
}

}  // namespace

// The thread may use the other fields as soon as it starts, so thread_ is declared last and begins
// when they are ready.
VoiceRelay::VoiceRelay(int port) : port_(port), listener_(listenOn(port_)), thread_([this] { run(); }) {}

VoiceRelay::~VoiceRelay() {
    // The thread sees the flag after its current turn. The listener is closed only after the join,
    // as poll uses it until then.
    stopping_ = true;
    thread_.join();
    close(listener_);
}

// --- what the game says ----------------------------------------------------------------------------------------------

void VoiceRelay::admit(const std::function<bool(const Voice::Login&)>& mayEnter) {
    std::unique_lock lock(lock_);
    std::vector<Waiting> waiting = std::exchange(waiting_, {});
    lock.unlock();
    // The answers come from the database: meanwhile the voices go on.
    std::vector<bool> answers;
    for (const Waiting& each : waiting) answers.push_back(mayEnter(each.login));
    lock.lock();
    for (size_t i = 0; i < waiting.size(); ++i) {
        // While the lock was open the thread may have dropped him. A number is not given twice, so
        // it finds him or nobody, where a kept pointer could dangle.
        const auto member = std::ranges::find(members_, waiting[i].member, &Member::number);
        if (member == members_.end()) continue;
        answers[i] ? enter(*member, waiting[i].login) : member->connection.close();
    }
}

void VoiceRelay::tell(const std::string& room, std::int64_t uid, const std::string& text) {
    const std::lock_guard lock(lock_);
    Voice::User about;
    about.set_id(std::to_string(uid));
    Voice::ToClient message;
    *message.mutable_broadcast() = textOf(about, text);
    sendToOthers(room, about, message);
}

void VoiceRelay::seat(const std::string& room, std::int64_t uid, const std::string& name) {
    const std::lock_guard lock(lock_);
    Voice::User& user = seated_[room].emplace_back();
    user.set_id(std::to_string(uid));
    user.set_name(name);
    sendToOthers(room, user, presence({user}, false));
}

void VoiceRelay::remove(const std::string& room, std::int64_t uid) {
    const std::lock_guard lock(lock_);
    const std::string id = std::to_string(uid);
    if (const auto seated = seated_.find(room); seated != seated_.end()) {
        const auto user = std::ranges::find(seated->second, id, &Voice::User::id);
        if (user != seated->second.end()) {
            // A copy, since the erase ends the entry that the others are still to be told about.
            const Voice::User gone = *user;
            seated->second.erase(user);
            sendToOthers(room, gone, presence({gone}, true));
        }
        if (seated->second.empty()) seated_.erase(seated);
    }
    for (Member& member : members_) {
        if (member.room != room || member.user.id() != id) continue;
        leave(member);
        // leave may just have queued the end of his own stream for him, so the connection closes
        // only once that is sent.
        member.connection.closeWhenSent();
    }
}

// --- the thread ------------------------------------------------------------------------------------------------------

void VoiceRelay::run() {
    while (!stopping_) poll();
}

// Works in two locked halves around an unlocked wait, so the game's calls are not held up for a
// whole turn. The pointers taken in the first half stay good in the second: a list does not move
// its elements, and members are erased here only.
void VoiceRelay::poll() {
    std::vector<pollfd> sockets{{listener_, POLLIN, 0}};
    std::vector<Member*> members;
    {
        const std::lock_guard lock(lock_);
        for (Member& member : members_)
            if (member.connection.closed()) leave(member);
        members_.remove_if([](const Member& member) { return member.connection.closed(); });
        for (Member& member : members_) {
            members.push_back(&member);
            // Asked for only when there is something to write: an idle socket is nearly always
            // writable and would end the wait at once.
            const short unsent = member.connection.hasUnsent() ? POLLOUT : 0;
            sockets.push_back({member.connection.socket(), static_cast<short>(POLLIN | unsent), 0});
        }
    }
    ::poll(sockets.data(), sockets.size(), turn);

    const std::lock_guard lock(lock_);
    Voice::ToServer message;
    for (size_t i = 0; i < members.size(); ++i) {
        Connection& connection = members[i]->connection;
        if (sockets[i + 1].revents & POLLOUT) connection.flush();
        if (sockets[i + 1].revents & ~POLLOUT)
            for (const Frame& frame : connection.receive())
                if (!connection.leaving() && message.ParseFromString(frame.body)) handle(*members[i], message);
    }
    if (sockets[0].revents) accept();
}

void VoiceRelay::accept() {
    const int socket = ::accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
    if (socket >= 0) members_.emplace_back(socket, ++last_member_);
}

void VoiceRelay::handle(Member& member, const Voice::ToServer& message) {
    using Kind = Voice::ToServer;
    Voice::ToClient told;
    switch (message.kind_case()) {
        case Kind::kLogin:
            // One is enough: it decides whether he stays.
            if (!member.connection.strange()) return;
            member.connection.welcome();
            // Only queued: the answer may need the database, and the thread holds the lock here.
            waiting_.push_back({member.number, message.login()});
            return;
        case Kind::kPublish:
            if (message.publish().size() > longest_stream) return;
            // Announced on both sides of the change, since announceStream takes the name from the
            // member. From "sm_42" to "" only the end is told. Before he is let in neither is, and
            // enter makes up for it.
            if (member.speaks()) announceStream(member, false);
            member.stream = message.publish();
            if (member.speaks()) announceStream(member, true);
            return;
        case Kind::kPlay:
            return play(member, message.play());
        case Kind::kSound:
            if (!member.speaks() || message.sound().size() > longest_sound) return;
            told.mutable_sound()->set_stream(member.stream);
            told.mutable_sound()->set_packet(message.sound());
            return sendToOthers(member.room, member.user, told, member.stream);
        case Kind::kBarrage:
            if (member.room.empty() || message.barrage().size() > longest_text) return;
            *told.mutable_barrage() = textOf(member.user, message.barrage());
            return sendToOthers(member.room, member.user, told);
        case Kind::KIND_NOT_SET:
            return;
    }
}

void VoiceRelay::enter(Member& member, const Voice::Login& login) {
    // Who comes back may be here faster than his old connection is given up.
    for (Member& other : members_) {
        // His own new entry has no user yet and so does not match. The old one must leave now:
        // otherwise it would be listed among the others below, and its departure would be told
        // after his arrival.
        if (other.user.id() != login.user().id()) continue;
        leave(other);
        other.connection.close();
    }
    std::vector<Voice::User> others;
    if (const auto seated = seated_.find(login.room()); seated != seated_.end()) others = seated->second;
    // He has no room yet, so he is not listed himself.
    for (const Member& other : members_)
        if (other.room == login.room()) others.push_back(other.user);
    if (!others.empty()) member.connection.send(frameOf(presence(others, false)));

    member.room = login.room();
    member.user = login.user();
    sendToOthers(member.room, member.user, presence({member.user}, false));
    if (member.speaks()) announceStream(member, true);
    // Wishes from before the login go through play again, now that there is a room to look in: had
    // he asked for "sm_7", he is told if 7 speaks. The exchange lets play fill the set while the
    // old one is walked.
    for (const std::string& stream : std::exchange(member.plays, {})) {
        Voice::Play wanted;
        wanted.set_stream(stream);
        wanted.set_on(true);
        play(member, wanted);
    }
}

void VoiceRelay::leave(Member& member) {
    // A second call does nothing: remove calls this, and poll does so again once the connection is
    // closed.
    if (member.room.empty()) return;
    // Must come before the room is emptied, as both speaks and announceStream read it.
    if (member.speaks()) announceStream(member, false);
    const std::string room = std::exchange(member.room, "");
    const Voice::User user = std::exchange(member.user, {});
    sendToOthers(room, user, presence({user}, true));
}

bool VoiceRelay::Member::speaks() const {
    // Nobody speaks for another one.
    return !room.empty() && stream == streamOf(user);
}

void VoiceRelay::announceStream(Member& member, bool running) {
    member.connection.send(frameOf(streamState(member.stream, running, true)));
    sendToOthers(member.room, member.user, streamState(member.stream, running, false), member.stream);
}

void VoiceRelay::play(Member& member, const Voice::Play& wanted) {
    if (!wanted.on()) {
        member.plays.erase(wanted.stream());
        return;
    }
    const size_t most = member.room.empty() ? most_early_streams : most_streams;
    if (member.plays.size() >= most || wanted.stream().size() > longest_stream) return;
    // Kept even if nobody publishes it yet: announceStream reaches him later through this set.
    member.plays.insert(wanted.stream());
    // Before he is let in his room is empty, and speaks demands a room, so nothing matches.
    const auto speaks = [&](const Member& other) {
        return other.room == member.room && other.speaks() && other.stream == wanted.stream();
    };
    if (std::ranges::any_of(members_, speaks))
        member.connection.send(frameOf(streamState(wanted.stream(), true, false)));
}

Voice::Text VoiceRelay::textOf(const Voice::User& sender, const std::string& text) {
    Voice::Text message;
    message.set_id(++last_text_);
    message.set_sent(machineTime());
    *message.mutable_sender() = sender;
    message.set_text(text);
    return message;
}

void VoiceRelay::sendToOthers(const std::string& room, const Voice::User& but, const Voice::ToClient& message,
                              const std::string& stream) {
    const std::string bytes = frameOf(message);
    for (Member& other : members_)
        if (other.room == room && other.user.id() != but.id() && (stream.empty() || other.plays.contains(stream)))
            other.connection.send(bytes);
}

}  // namespace localserver
