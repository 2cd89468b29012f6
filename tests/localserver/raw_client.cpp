/*
 * Talks to the server under test over gRPC and a plain socket, with no client code of the game in
 * between. signIn() keeps its answer in account_, and later calls take the uid and tokens from
 * there for their metadata, the handshake and the frames. A handshake that is meant to succeed
 * therefore needs signIn() before connect(). Bytes from the socket gather in received_, where
 * receive() cuts frames off and await() picks one by its command.
 */
#include "tests/localserver/raw_client.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>

#include "protocol/socket/handshake.pb.h"

namespace localserver {
namespace {

std::int64_t now() {
    const auto now = std::chrono::system_clock::now().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(now).count();
}

}  // namespace

int connectTo(int port) {
    const int connection = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    address.sin_port = htons(static_cast<std::uint16_t>(port));
    if (connect(connection, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0) return connection;
    // The caller gets no descriptor when this throws, so it has to be closed here.
    close(connection);
    throw std::runtime_error("nobody listens on port " + std::to_string(port));
}

RawClient::RawClient(TestServer& server, std::string device)
    : settings_(server->settings()),
      device_(std::move(device)),
      channel_(grpc::CreateChannel("127.0.0.1:" + std::to_string(settings_.tlsGatewayPort), grpc::SslCredentials({}))) {
}

RawClient::~RawClient() {
    if (socket_ >= 0) close(socket_);
}

const Sso::SignInResponse& RawClient::signIn() {
    Sso::SignInRequest request;
    request.set_login_method(Sso::LmtGuest);
    request.mutable_terminal_info()->set_did(device_);
    account_ = call<Sso::SignInResponse>("/sso.SsoService/SignIn", request);
    return account_;
}

// The generic stub takes a path chosen at run time and a body that is already serialized, so a
// test can send bytes that are no valid request at all.
grpc::Status RawClient::callRaw(const std::string& path, const std::string& request, google::protobuf::Message& reply) {
    grpc::ClientContext context;
    context.AddMetadata("uid", std::to_string(uid()));
    context.AddMetadata("x-auth-token", account_.access_token().token());
    context.set_deadline(std::chrono::system_clock::now() + patience);
    grpc::GenericStub stub(channel_);
    const grpc::Slice slice(request);
    grpc::CompletionQueue queue;
    const auto call = stub.PrepareUnaryCall(&context, path, grpc::ByteBuffer(&slice, 1), &queue);
    call->StartCall();
    grpc::ByteBuffer answer;
    grpc::Status status;
    call->Finish(&answer, &status, nullptr);
    void* tag = nullptr;
    bool good = false;
    // The queue is local and carries this one call, so a single Next blocks until Finish is
    // through. The deadline set above bounds that wait.
    queue.Next(&tag, &good);
    if (!status.ok()) return status;
    std::vector<grpc::Slice> slices;
    answer.Dump(&slices);
    std::string bytes;
    for (const grpc::Slice& part : slices) bytes.append(reinterpret_cast<const char*>(part.begin()), part.size());
    // A call that went well but whose bytes don't parse as this reply becomes DATA_LOSS, so
    // callers can tell it from a failure that the server reported.
    return reply.ParseFromString(bytes) ? status : grpc::Status(grpc::DATA_LOSS, "no " + reply.GetTypeName());
}

void RawClient::connect(std::uint64_t timestamp) {
    // A second connect() replaces the first connection. Its unread bytes go too, or half a frame
    // of the old stream would be joined to the new one. The sequence number runs on.
    if (socket_ >= 0) close(socket_);
    received_.clear();
    socket_ = connectTo(settings_.gameServerPort);
    Proto::Handshake::C2SHandshakeReq request;
    request.set_token(account_.tcp_token().token());
    request.set_device_id(device_);
    request.set_timestamp(timestamp);
    send(Common::KHandshakeReq, request.SerializeAsString());
}

void RawClient::send(std::uint32_t command, const std::string& body) {
    sendRaw(Frame{.command = command, .uid = static_cast<std::uint64_t>(uid()), .seq = seq_++, .body = body}.bytes());
}

// MSG_NOSIGNAL matters when the server has already closed: without it the write could raise
// SIGPIPE and end the whole test program.
void RawClient::sendRaw(const std::string& bytes) {
    ::send(socket_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
}

std::optional<Frame> RawClient::receive(int milliseconds) {
    // The limit covers the whole frame, not one read: if a part comes after 1200 of 5000 ms, the
    // next poll waits 3800. The rest is held at zero or above because poll takes a negative time
    // as forever.
    const std::int64_t end = now() + milliseconds;
    for (;;) {
        // One read may bring several frames, so what is buffered is used up before the socket is
        // asked again.
        if (auto frame = Frame::cutFrom(received_)) return frame;
        pollfd waiting{socket_, POLLIN, 0};
        if (poll(&waiting, 1, static_cast<int>(std::max<std::int64_t>(end - now(), 0))) <= 0) return std::nullopt;
        char buffer[4096];
        const ssize_t size = recv(socket_, buffer, sizeof buffer, 0);
        if (size <= 0) return std::nullopt;
        received_.append(buffer, static_cast<size_t>(size));
    }
}

// The time is shared by all frames that are skipped, so a steady stream of other commands can't
// prolong the wait.
std::optional<Frame> RawClient::await(std::uint32_t command, int milliseconds) {
    const std::int64_t end = now() + milliseconds;
    while (auto frame = receive(static_cast<int>(std::max<std::int64_t>(end - now(), 0))))
        if (frame->command == command) return frame;
    return std::nullopt;
}

}  // namespace localserver
