#!/bin/sh
# Installs what building and running needs, on Debian 12. Does nothing when all of it is there.
set -eu
cd "$(dirname "$0")"
packages=$(cat packages.txt)
installed=$(dpkg-query -W -f='${Package}=${db:Status-Status} ' $packages 2>/dev/null) || true
missing=""
for package in $packages; do
    case " $installed" in
        *" $package=installed "*) ;;
        *) missing="$missing $package" ;;
    esac
done
[ -n "$missing" ] || exit 0
echo "Installing:$missing"
sudo=""
if [ "$(id -u)" != 0 ]; then
    sudo="sudo"
    if ! command -v sudo > /dev/null; then
        echo "This needs an administrator: apt-get install --no-install-recommends$missing" >&2
        exit 1
    fi
fi
$sudo apt-get update -q
$sudo env DEBIAN_FRONTEND=noninteractive apt-get install -q -y --no-install-recommends $missing
