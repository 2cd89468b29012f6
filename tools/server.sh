# Sourced by the commands that need the local server: starts it unless it runs already. With $clock set, it starts anew
# at that time; with $prop, so that everybody has that board prop.
# shellcheck shell=sh

server_data=$PWD/build/server
server=build/${preset:-release}/localserver_program
# Copies that run beside each other need ports of their own.
settings=settings.json
[ ! -f build/settings.json ] || settings=build/settings.json
export GRPC_DEFAULT_SSL_ROOTS_FILE_PATH="$server_data/certificate.pem"

# This copy's server, if it runs. The folder that it runs in tells: a note of it would go with a deleted build folder.
server_pid() {
    for pid in $(pidof localserver_program); do
        [ ! "/proc/$pid/cwd" -ef . ] || echo "$pid"
    done
}

stop_server() {
    for pid in $(server_pid); do
        kill "$pid"
        while [ "/proc/$pid/cwd" -ef . ]; do sleep 0.05; done
    done
}

start_server() (
    mkdir -p "$server_data"
    # Of two players who are started at once only one starts the server.
    exec 9> "$server_data/lock"
    flock 9
    set -- --settings "$settings" ${clock:+--clock "$clock"} ${prop:+--prop "$prop"}
    # A mistake in these is told before it ends a server under those who play.
    "$server" "$@" --check || [ $? = 1 ] || return 1
    # Another time or prop needs another start, and a server from before the last build plays by old rules. Clients that
    # are open find the new one by themselves.
    [ -z "${clock:-}${prop:-}" ] && [ "$server_data/started" -nt "$server" ] || stop_server
    if "$server" "$@" --check; then
        [ -z "$(server_pid)" ] || return 0
        port=$(sed -n 's/.*"httpPort": *\([0-9]*\).*/\1/p' "$settings")
        # Only root sees which process of another user has a port.
        fuser -s "$port/tcp" 2>/dev/null && as= || as="sudo "
        echo "Another copy's server answers here. End it first: ${as}fuser -k -TERM $port/tcp" >&2
        return 1
    fi
    # It may still run on ports that were changed since.
    stop_server
    touch "$server_data/started"
    setsid "$server" "$@" --data "$server_data" --host build/bundles/host \
        > "$server_data/server.log" 2>&1 < /dev/null 9>&- &
    for _ in $(seq 100); do
        "$server" "$@" --check && return 0
        # A process that has ended has no command line any more.
        grep -q . "/proc/$!/cmdline" 2>/dev/null || break
        sleep 0.1
    done
    tail -n 3 "$server_data/server.log" >&2
    echo "The local server does not answer; see $server_data/server.log." >&2
    return 1
)
