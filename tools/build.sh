#!/bin/sh
# build.sh PRESET [TARGET...]: installs what is missing and builds, quietly while all goes well.
set -eu
cd "$(dirname "$0")/.."
preset=$1; shift
tools/install_packages.sh
mkdir -p "build/$preset"
log=build/$preset/build.log
# Two players may be started at once: the second waits for the first one's build.
exec 9> "build/$preset/lock"
flock 9
[ -f "build/$preset/build.ninja" ] || echo "Building for the first time; this takes some minutes."
# Later on the build itself sees when it has to be configured anew, except for the presets.
configure() {
    [ "build/$preset/build.ninja" -nt CMakePresets.json ] || cmake --preset "$preset"
}
if ! { configure && cmake --build --preset "$preset" ${1:+--target "$@"}; } > "$log" 2>&1; then
    grep -E 'error|FAILED|Error' "$log" | head -40 >&2
    echo "The build failed; all of it is in $log." >&2
    exit 1
fi
