#include "localserver/lobby/lobby_server.h"

#include <algorithm>
#include <charconv>
#include <limits>

#include "localserver/players/overdue.h"

namespace localserver {
namespace {

/// What anybody may ask of the memory, who has an account or not. The longest requests are lists of players.
void limit(grpc::ServerBuilder& builder) {
    constexpr int longest_request = 32 << 10, most_calls = 50, patience = 10000;
    constexpr size_t most_memory = 128 << 20;
    builder.SetMaxReceiveMessageSize(longest_request);
    builder.SetResourceQuota(grpc::ResourceQuota("lobby").Resize(most_memory));
    builder.AddChannelArgument(GRPC_ARG_MAX_CONCURRENT_STREAMS, most_calls);
    builder.AddChannelArgument(GRPC_ARG_SERVER_HANDSHAKE_TIMEOUT_MS, patience);
    builder.AddChannelArgument(GRPC_ARG_TCP_MAX_READ_CHUNK_SIZE, longest_request);
    // No client packs its requests, and a small one could become very long.
    builder.AddChannelArgument(GRPC_ARG_ENABLE_PER_MESSAGE_DECOMPRESSION, 0);
}

constexpr int most_running = 1000;  // calls of everybody; such as never say what they want cost memory too

std::string bytesOf(const grpc::ByteBuffer& buffer) {
    std::vector<grpc::Slice> slices;
    std::string bytes;
    if (!buffer.Dump(&slices).ok()) return bytes;
    for (const grpc::Slice& slice : slices) bytes.append(reinterpret_cast<const char*>(slice.begin()), slice.size());
    return bytes;
}

std::string header(const grpc::CallbackServerContext& context, const char* name) {
    const auto found = context.client_metadata().find(name);
    return found == context.client_metadata().end() ? "" : std::string(found->second.data(), found->second.size());
}

/// A reply that holds only its head, which is the first field of all that have one.
std::string onlyHead(int code) {
    CommonRsp::RspHead head;
    head.set_code(code);
    const std::string bytes = head.SerializeAsString();
    return std::string{'\x0a', static_cast<char>(bytes.size())} + bytes;
}

}  // namespace

/// One running call. It deletes itself when it is over.
class LobbyServer::Call : public grpc::ServerGenericBidiReactor {
  public:
    Call(LobbyServer& server, grpc::GenericCallbackServerContext& context) : server_(server), context_(context) {
        if (++server_.running_ > most_running)
            Finish({grpc::RESOURCE_EXHAUSTED, "too many calls"});
        else
            StartRead(&buffer_);
    }
    ~Call() override { --server_.running_; }

    void finish(const Outcome& outcome) {
        if (!outcome.status.ok()) return Finish(outcome.status);
        const grpc::Slice slice(outcome.reply);
        buffer_ = grpc::ByteBuffer(&slice, 1);
        StartWriteAndFinish(&buffer_, grpc::WriteOptions(), outcome.status);
    }

    const grpc::GenericCallbackServerContext& context() const { return context_; }

  private:
    void OnReadDone(bool good) override {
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
    : world_(world), faults_(faults), rpcs_(std::move(rpcs)) {
    grpc::SslServerCredentialsOptions tls;
    tls.pem_key_cert_pairs.push_back({certificate.key, certificate.certificate});
    grpc::ServerBuilder builder;
    limit(builder);
    plain_port_ = doors_.add(plain_port, grpc::InsecureServerCredentials(), builder);
    tls_port_ = doors_.add(tls_port, grpc::SslServerCredentials(tls), builder);
    builder.RegisterCallbackGenericService(this);
    server_ = builder.BuildAndStart();
    if (!server_) throw std::runtime_error("the lobby does not start");
    doors_.open();
}

LobbyServer::~LobbyServer() {
    {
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
    const auto fault = faults_.take(method.substr(method.rfind('/') + 1));
    if (!fault) return call.finish(answer(method, call.context(), request));

    std::int64_t due = 0;
    Outcome outcome;
    switch (fault->how) {
        case Fault::How::late:
            outcome = answer(method, call.context(), request);
            due = world_.clock() + fault->amount;
            break;
        case Fault::How::never:
            due = std::numeric_limits<std::int64_t>::max();
            break;
        case Fault::How::code:
            outcome.reply = onlyHead(fault->amount);
            break;
        case Fault::How::cut:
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
    std::erase_if(held_, [&](Held& held) {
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
    std::from_chars(user.data(), user.data() + user.size(), uid);
    const std::lock_guard lock(world_.mutex);
    if (!rpc.open && !world_.tokens.valid(header(context, "x-auth-token"), TokenKind::access, uid, world_.seconds())) {
        log(method + ": refused, " + std::to_string(uid) + " is not signed in");
        return {grpc::Status(grpc::UNAUTHENTICATED, "not signed in"), ""};
    }
    try {
        settleWhatIsDue(world_);
        Database::Transaction transaction(world_.database);
        std::string reply;
        const RetCode code = rpc.run(world_, uid, request, reply);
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
