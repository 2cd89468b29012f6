"""Every module uses only those before it, and every wing of a module only the wings before it."""
import re
import unittest
from pathlib import Path

HOUSE = Path(__file__).parents[2]

# In their order; what lies beside them in the module's own folder may use all of them.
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


def modules():
    """Each module with all that it may use."""
    uses, folders = {}, {"protocol": "protocol"}
    for folder, libraries in re.findall(r"add_module\((\S+?)(?: USES ([^)]*))?\)", (HOUSE / "CMakeLists.txt").read_text()):
        folders[folder.replace("/", "_")] = folder
        uses[folder] = {folder}
        for library in libraries.split():
            if other := folders.get(library):
                uses[folder] |= uses.get(other, {other})
    return uses


def module_of(path, names):
    inside = [name for name in names if path.startswith(name + "/")]
    return max(inside, key=len, default=None)


def wing_of(path, module):
    wings = WINGS.get(module, "").split()
    rest = path[len(module) + 1:].split("/")
    return wings.index(rest[0]) if len(rest) > 1 and rest[0] in wings else len(wings)


def mistakes(files, uses):
    for path, text in files:
        module = module_of(path, uses)
        if not module:
            continue
        for other in re.findall(r'^#include "([^"]+)"', text, re.M):
            target = module_of(other, uses) or other.split("/")[0]
            if not (HOUSE / target).is_dir():
                continue
            if target not in uses[module]:
                yield f"{path} includes {other}: {target} does not stand before {module}"
            elif target == module and wing_of(other, module) > wing_of(path, module):
                yield f"{path} includes {other}: that wing does not stand before this one"


def house_files(uses):
    for folder in {module.split("/")[0] for module in uses}:
        for path in (HOUSE / folder).rglob("*"):
            if path.suffix in (".h", ".cpp"):
                yield str(path.relative_to(HOUSE)), path.read_text()


class Includes(unittest.TestCase):
    def test_none_goes_up(self):
        uses = modules()
        found = sorted(mistakes(house_files(uses), uses))
        if found:
            self.fail("\n" + "\n".join(found))

    def test_would_be_found(self):
        uses = {"core": {"core"}, "ui": {"ui", "core"}}
        files = [("core/hub/a.cpp", '#include "ui/look/b.h"'), ("ui/look/b.h", '#include "ui/panels/c.h"'),
                 ("ui/panels/c.h", '#include "ui/look/b.h"\n#include "core/hub/a.h"')]
        self.assertEqual(len(list(mistakes(files, uses))), 2)


if __name__ == "__main__":
    unittest.main()
