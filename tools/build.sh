#!/bin/sh
# build.sh PRESET [TARGET...]: installs what is missing and builds, quietly while all goes well.
set -eu
# One that was exported would lead into other folders of the same names.
unset CDPATH
# -P: as cmake names the folder too, when a link leads here.
cd -P "$(dirname "$0")/.."
preset=$1; shift
tools/install_packages.sh
locked=$(find build/ ! -writable ! -type l -print -quit 2>/dev/null) || true
if [ -n "$locked" ]; then
    echo "You may not write to $locked, as after a 'sudo ./play'. Take the folder back with" >&2
    echo "    sudo chown -R $(id -un) '$PWD/build'" >&2
    exit 1
fi
mkdir -p "build/$preset"
log=build/$preset/build.log
# Two players may be started at once: the second waits for the first one's build.
exec 9> "build/$preset/lock"
flock -n 9 || { echo "Another build is under way here; this one waits for it." && flock 9; }
[ -f "build/$preset/build.ninja" ] || echo "Building for the first time; this takes some minutes."
# The build itself sees when it has to be configured anew, but not that its folder was moved or copied, nor the presets,
# nor that the last time broke off: then its rules are missing.
configure() {
    [ "build/$preset/CMakeFiles/rules.ninja" -nt CMakePresets.json ] &&
        grep -qxF "CMAKE_HOME_DIRECTORY:INTERNAL=$PWD" "build/$preset/CMakeCache.txt" ||
        cmake --fresh --preset "$preset"
}
# A long build tells how far it is.
{ configure && cmake --build --preset "$preset" ${1:+--target "$@"} && echo "All is built."; } 2>&1 | tee "$log" |
    sed -un 's|^\[\([0-9]*[02468]0\)/\([0-9]*\)\] .*|\1 of \2 steps are done.|p'
if [ "$(tail -n 1 "$log")" != "All is built." ]; then
    grep -E '^[^ :]+:[0-9]+: |error|FAILED|Error' "$log" | head -40 >&2
    echo "The build failed; all of it is in $log." >&2
    exit 1
fi
