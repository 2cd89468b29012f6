# Sourced by the commands that need the local server: starts it unless it runs already. With $clock set, it starts anew
# at that time; with $prop, so that everybody has that board prop.
# shellcheck shell=sh

server_data=${SERVER_DATA:-build/server}
case "$server_data" in /*) ;; *) server_data=$PWD/$server_data ;; esac
server=build/${preset:-release}/localserver_program
# Copies that run beside each other need ports of their own.
settings=settings.json
[ ! -f build/settings.json ] || settings=build/settings.json
export GRPC_DEFAULT_SSL_ROOTS_FILE_PATH="$server_data/certificate.pem"

# The process of this copy's server, if it runs.
server_pid() {
    pid=$(cat "$server_data/server.pid" 2>/dev/null) || return 1
    grep -q localserver_program "/proc/$pid/cmdline" 2>/dev/null && echo "$pid"
}

start_server() (
    mkdir -p "$server_data"
    # Of two players who are started at once only one starts the server.
    exec 9> "$server_data/lock"
    flock 9
    # One from before the last build plays by old rules. Clients that are open find the new one by themselves.
    [ "$server_data/server.pid" -nt "$server" ] || stop_server
    # Another time or prop needs another start.
    [ -z "${clock:-}${prop:-}" ] || stop_server
    if "$server" --settings "$settings" --check 2>/dev/null; then
        # Another copy's server has another certificate, so this copy's clients would find no connection.
        server_pid > /dev/null ||
            echo "A server started elsewhere answers. If it is another copy's, stop it first." >&2
        return 0
    fi
    setsid "$server" --settings "$settings" --data "$server_data" --host build/bundles/host \
        ${clock:+--clock "$clock"} ${prop:+--prop "$prop"} > "$server_data/server.log" 2>&1 < /dev/null 9>&- &
    echo $! > "$server_data/server.pid"
    for _ in $(seq 100); do
        "$server" --settings "$settings" --check 2>/dev/null && return 0
        # A process that has ended has no command line any more.
        grep -q . "/proc/$!/cmdline" 2>/dev/null || break
        sleep 0.1
    done
    tail -n 3 "$server_data/server.log" >&2
    echo "The local server does not answer; see $server_data/server.log." >&2
    return 1
)

stop_server() {
    if running=$(server_pid); then
        kill "$running"
        while server_pid > /dev/null; do sleep 0.05; done
    fi
    rm -f "$server_data/server.pid"
}
