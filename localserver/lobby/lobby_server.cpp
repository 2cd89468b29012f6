/*
 * Takes all calls as raw bytes through one generic gRPC service. A Call reads one request and
 * hands it to receive(), which asks whether a fault is ordered for this method; answer() then
 * checks the sign-in and runs the function from the table of calls. Replies that must wait are
 * kept in a list until tick() or the destructor finishes them. That list and the stopping flag
 * share one mutex, while the world has its own, which answer() has released before receive() takes
 * the other.
 */
#include "localserver/lobby/lobby_server.h"

#include <algorithm>
#include <charconv>
#include <limits>

#include "localserver/players/overdue.h"

namespace localserver {
namespace {

/// What one connection may ask, with an account or without. The longest requests are lists of players.
void limit(grpc::ServerBuilder& builder) {
    // In this order 32768 bytes, 50 calls at the same time on one connection, and 10 seconds for
    // its handshake.
    constexpr int longest_request = 32 << 10, most_calls = 50, patience = 10000;
    builder.SetMaxReceiveMessageSize(longest_request);
    builder.AddChannelArgument(GRPC_ARG_MAX_CONCURRENT_STREAMS, most_calls);
    builder.AddChannelArgument(GRPC_ARG_SERVER_HANDSHAKE_TIMEOUT_MS, patience);
    builder.AddChannelArgument(GRPC_ARG_TCP_MAX_READ_CHUNK_SIZE, longest_request);
    // No client packs its requests, and a small one could become very long.
    builder.AddChannelArgument(GRPC_ARG_ENABLE_PER_MESSAGE_DECOMPRESSION, 0);
}

std::string bytesOf(const grpc::ByteBuffer& buffer) {
    std::vector<grpc::Slice> slices;
    std::string bytes;
    if (!buffer.Dump(&slices).ok()) return bytes;
    // A message may come in several slices, so they are joined in their order.
    for (const grpc::Slice& slice : slices) bytes.append(reinterpret_cast<const char*>(slice.begin()), slice.size());
    return bytes;
}

std::string header(const grpc::CallbackServerContext& context, const char* name) {
    const auto found = context.client_metadata().find(name);
    // Metadata values do not end with a zero byte, so their length has to be taken along.
    return found == context.client_metadata().end() ? "" : std::string(found->second.data(), found->second.size());
}

/// A reply that holds only its head, which is the first field of all that have one.
std::string onlyHead(int code) {
    CommonRsp::RspHead head;
    head.set_code(code);
    const std::string bytes = head.SerializeAsString();
    // By the protobuf encoding 0x0a announces field 1 with a length, so a head of two bytes
    // becomes 0a 02 and these two. One byte is enough for a length below 128, and a head with
    // nothing but a code stays far below that.
    return std::string{'\x0a', static_cast<char>(bytes.size())} + bytes;
}

}  // namespace

/// One running call. It deletes itself when it is over.
class LobbyServer::Call : public grpc::ServerGenericBidiReactor {
  public:
    Call(LobbyServer& server, grpc::GenericCallbackServerContext& context) : server_(server), context_(context) {
        StartRead(&buffer_);
    }

    // Must be called once for a call. Afterwards gRPC may run OnDone at any moment, which deletes
    // the object, so nobody may touch it any more.
    void finish(const Outcome& outcome) {
        if (!outcome.status.ok()) return Finish(outcome.status);
        const grpc::Slice slice(outcome.reply);
        // The slice has its own copy of the reply, so the outcome may go away. The buffer is a
        // member because it must live until the write is over.
        buffer_ = grpc::ByteBuffer(&slice, 1);
        StartWriteAndFinish(&buffer_, grpc::WriteOptions(), outcome.status);
    }

    const grpc::GenericCallbackServerContext& context() const { return context_; }

  private:
    void OnReadDone(bool good) override {
        // No message came, because the client has ended its side or the call broke off.
        if (!good) return Finish(grpc::Status::CANCELLED);
        server_.receive(*this, bytesOf(buffer_));
    }
    void OnDone() override { delete this; }

    LobbyServer& server_;
    grpc::GenericCallbackServerContext& context_;
    grpc::ByteBuffer buffer_;
};

LobbyServer::LobbyServer(World& world, Faults& faults, Rpcs rpcs, const Certificate& certificate, int plain_port,
                         int tls_port)
    : world_(world), faults_(faults), rpcs_(std::move(rpcs)), plain_port_(plain_port), tls_port_(tls_port) {
    grpc::SslServerCredentialsOptions tls;
    tls.pem_key_cert_pairs.push_back({certificate.key, certificate.certificate});
    grpc::ServerBuilder builder;
    // Otherwise a second server would quietly share the port and take half of the calls.
    builder.AddChannelArgument(GRPC_ARG_ALLOW_REUSEPORT, 0);
    limit(builder);
    const auto listen = [&](int& port, const std::shared_ptr<grpc::ServerCredentials>& credentials) {
        builder.AddListeningPort("127.0.0.1:" + std::to_string(port), credentials, &port);
    };
    listen(plain_port_, grpc::InsecureServerCredentials());
    listen(tls_port_, grpc::SslServerCredentials(tls));
    builder.RegisterCallbackGenericService(this);
    server_ = builder.BuildAndStart();
    // Building writes the port that was really bound into the members, which is how port 0 becomes
    // a real number; one that could not be bound is 0. The message names the parameters, as the
    // members may have been overwritten.
    if (!server_ || plain_port_ == 0 || tls_port_ == 0)
        throw std::runtime_error("a port of the lobby is taken: " + std::to_string(plain_port) + " or " +
                                 std::to_string(tls_port));
}

LobbyServer::~LobbyServer() {
    {
        // With the flag set under the same lock, a call that wants to wait from now on is
        // cancelled by receive() and not put into a list that nobody empties again. The lock ends
        // before the shutdown, which waits for running calls that may still need it.
        const std::lock_guard lock(held_mutex_);
        stopping_ = true;
        for (Held& held : held_) held.call->finish({grpc::Status::CANCELLED, ""});
        held_.clear();
    }
    // Connected clients would keep it waiting for all of this time, though no call takes so long.
    server_->Shutdown(std::chrono::system_clock::now() + std::chrono::milliseconds(200));
}

grpc::ServerGenericBidiReactor* LobbyServer::CreateReactor(grpc::GenericCallbackServerContext* context) {
    return new Call(*this, *context);
}

void LobbyServer::receive(Call& call, const std::string& request) {
    const std::string method = call.context().method();
    // Faults go by the bare name: "/sso.SsoService/SignIn" gives "SignIn". A path without a slash
    // stays whole, since npos + 1 is 0.
    const auto fault = faults_.take(method.substr(method.rfind('/') + 1));
    if (!fault) return call.finish(answer(method, call.context(), request));

    // Stays 0 for all outcomes that are sent at once.
    std::int64_t due = 0;
    Outcome outcome;
    switch (fault->how) {
        case Fault::How::late:
            // The work is done now and only its reply waits: at clock 5000 with an amount of 300,
            // it goes out with the first tick from 5300 on.
            outcome = answer(method, call.context(), request);
            due = world_.clock() + fault->amount;
            break;
        case Fault::How::never:
            // The function is not run at all. The entry stays until the client gives up or the
            // server stops.
            due = std::numeric_limits<std::int64_t>::max();
            break;
        case Fault::How::code:
            // Nothing is run here either, so the database stays as it was.
            outcome.reply = onlyHead(fault->amount);
            break;
        case Fault::How::cut:
            // The call takes effect, but its reply cannot be parsed: 40 bytes become 20, followed
            // by a field that announces 127 bytes and has none.
            outcome = answer(method, call.context(), request);
            outcome.reply.resize(outcome.reply.size() / 2);
            outcome.reply += '\x0a';
            outcome.reply += '\x7f';  // promises more than there is
            break;
        case Fault::How::drop:
            outcome.status = grpc::Status(grpc::UNAVAILABLE, "dropped");
            break;
    }
    if (due == 0) return call.finish(outcome);
    const std::lock_guard lock(held_mutex_);
    if (stopping_) return call.finish({grpc::Status::CANCELLED, ""});
    held_.push_back({&call, due, outcome});
}

void LobbyServer::tick() {
    const std::lock_guard lock(held_mutex_);
    // A held call still exists, since OnDone comes only after it was finished. So finishing it and
    // dropping its entry belong together.
    std::erase_if(held_, [&](Held& held) {
        // Asked before the time, or a call that is never due would stay here after its client has
        // gone.
        if (held.call->context().IsCancelled()) {
            held.call->finish({grpc::Status::CANCELLED, ""});
        } else if (held.due <= world_.clock()) {
            held.call->finish(held.outcome);
        } else {
            return false;
        }
        return true;
    });
}

LobbyServer::Outcome LobbyServer::answer(const std::string& method, const grpc::CallbackServerContext& context,
                                         const std::string& request) {
    const auto found = rpcs_.all().find(method);
    if (found == rpcs_.all().end()) {
        log(method + ": not implemented");
        return {grpc::Status(grpc::UNIMPLEMENTED, ""), ""};
    }
    const Rpcs::Rpc& rpc = found->second;

    const std::string user = header(context, "uid");
    std::int64_t uid = 0;
    // Without the header, or when it does not begin with a number, uid stays 0.
    std::from_chars(user.data(), user.data() + user.size(), uid);
    // Held until the function returns, so calls change the world one after another, and the
    // transaction ends before the next call gets in.
    const std::lock_guard lock(world_.mutex);
    if (!rpc.open && !world_.tokens.valid(header(context, "x-auth-token"), TokenKind::access, uid, world_.seconds())) {
        log(method + ": refused, " + std::to_string(uid) + " is not signed in");
        return {grpc::Status(grpc::UNAUTHENTICATED, "not signed in"), ""};
    }
    try {
        // Runs before the transaction begins, so what it settles is not undone when the call
        // itself fails.
        settleWhatIsDue(world_);
        Database::Transaction transaction(world_.database);
        std::string reply;
        const RetCode code = rpc.run(world_, uid, request, reply);
        // Any other code drops what the function wrote, yet the gRPC status is OK: the client
        // finds the code in the reply's head.
        if (code == CommonRsp::Success) transaction.keep();
        log(method + " " + std::to_string(uid) + ": " + CommonRsp::RetCode_Name(code));
        return {grpc::Status::OK, reply};
    } catch (const std::invalid_argument& error) {
        log(method + ": " + error.what());
        return {grpc::Status(grpc::INVALID_ARGUMENT, error.what()), ""};
    } catch (const std::exception& error) {
        log(method + " failed: " + error.what());
        return {grpc::Status(grpc::INTERNAL, ""), ""};
    }
}

}  // namespace localserver
