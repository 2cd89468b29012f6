"""Every room uses only those before it, and every wing of a room only the wings before it."""
import re
import subprocess
import unittest
from pathlib import Path

HOUSE = Path(__file__).parents[2]

# In their order; what lies beside them in the room's own folder may use all of them.
WINGS = {
    "engine": "base scene drawing elements host files",
    "core": "tools hub resources content startup",
    "net": "socket rpc clients",
    "ui": "look touch lists panels",
    "economy": "owned rewards sdk shop avatar invite",
    "match": "guide search rooms result play tutorial",
    "lobby": "frame maps profile ladder daily",
    "social": "models rooms friends chat invite",
    "localserver": "base players match game lobby services voice",
}


def rooms():
    """Each room with all that it may use."""
    uses, folders = {}, {"protocol": "protocol"}
    for folder, libraries in re.findall(r"add_room\((\S+?)(?: USES ([^)]*))?\)", (HOUSE / "CMakeLists.txt").read_text()):
        folders[folder.replace("/", "_")] = folder
        uses[folder] = {folder}
        for library in libraries.split():
            if other := folders.get(library):
                uses[folder] |= uses.get(other, {other})
    return uses


def room_of(path, names):
    inside = [name for name in names if path.startswith(name + "/")]
    return max(inside, key=len, default=None)


def wing_of(path, room):
    wings = WINGS.get(room, "").split()
    rest = path[len(room) + 1:].split("/")
    return wings.index(rest[0]) if len(rest) > 1 and rest[0] in wings else len(wings)


def mistakes(files, uses):
    for path, text in files:
        room = room_of(path, uses)
        if not room:
            continue
        for other in re.findall(r'^#include "([^"]+)"', text, re.M):
            target = room_of(other, uses) or other.split("/")[0]
            if not (HOUSE / target).is_dir():
                continue
            if target not in uses[room]:
                yield f"{path} includes {other}: {target} does not stand before {room}"
            elif target == room and wing_of(other, room) > wing_of(path, room):
                yield f"{path} includes {other}: that wing does not stand before this one"


def house_files():
    listed = subprocess.check_output(["git", "ls-files", "-co", "--exclude-standard", "*.h", "*.cpp"], cwd=HOUSE, text=True)
    for name in listed.split():
        if not name.startswith("tests/") and (HOUSE / name).exists():
            yield name, (HOUSE / name).read_text()


class Includes(unittest.TestCase):
    def test_none_goes_up(self):
        found = sorted(mistakes(house_files(), rooms()))
        if found:
            self.fail("\n" + "\n".join(found))

    def test_would_be_found(self):
        uses = {"core": {"core"}, "ui": {"ui", "core"}}
        files = [("core/hub/a.cpp", '#include "ui/look/b.h"'), ("ui/look/b.h", '#include "ui/panels/c.h"'),
                 ("ui/panels/c.h", '#include "ui/look/b.h"\n#include "core/hub/a.h"')]
        self.assertEqual(len(list(mistakes(files, uses))), 2)


if __name__ == "__main__":
    unittest.main()
