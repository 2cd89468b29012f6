#!/usr/bin/python3
"""Every mistake in the game's contents is reported with its file and line; a bundle that is gone is packed again."""
import os
import subprocess
import sys
import tempfile
import unittest

TOOL = os.path.join(os.path.dirname(os.path.abspath(__file__)), '..', '..', 'tools', 'pack')
sys.path.insert(0, TOOL)
from puppets import Puppets
from reader import Faults
from templates import Templates

SCREEN = [    # a line of a screen, and what is wrong with it
    ('<image name="a" color="#FFFFFF" size="4"/>', None),
    ('<image name="a" color="#FFFFFF"/>', 'a second child called a, which a look-up by name never finds'),
    ('<image sizes="3 4"/>', 'image has no attribute sizes'),
    ('<text font="big"/>', 'font="big" is not 1 numbers'),
    ('<text color="red"/>', 'color is #RRGGBB, not red'),
    ('<node layout="rows"/>', 'layout is row or column or grid, not rows'),
    ('<node hits="maybe"/>', 'hits is yes or no, not maybe'),
    ('<node anchor="middle"/>', 'there is no anchor middle'),
    ('<node camera="moved"/>', 'there is no child moved'),
    ('<box/>', 'there is no element box'),
    ('<use piece="door"/>', None),
    ('<use piece="door" bolt="yes"/>', 'piece door has no bolt'),
    ('<use piece="window"/>', 'there is no piece window'),
    ('<part/>', 'a part needs a type'),
]
PUPPET = [
    ('"move": [[0, 1, 2, "line"], [1, 2, 3]]', None),
    ('"turn": [[1, 2], [0, 3]]', 'clip, bone: the keys of turn are out of order'),
    ('"scale": [[0, 1, 1, "fast"]]', 'clip, bone: a key of scale is not [time, numbers, easing]'),
    ('"jump": []', 'clip, bone: there is no track jump'),
]


class Mistakes(unittest.TestCase):
    def setUp(self):
        self.folder = tempfile.TemporaryDirectory()
        self.faults = Faults()

    def tearDown(self):
        self.folder.cleanup()

    def write(self, name, text):
        path = os.path.join(self.folder.name, name)
        os.makedirs(os.path.dirname(path), exist_ok=True)
        with open(path, 'w', encoding='utf8') as file:
            file.write(text)

    def test_of_screens(self):
        lines = [f'<screen name="S" bundle="ui/s">{SCREEN[0][0]}', *(line for line, _ in SCREEN[1:]), '</screen>']
        self.write('S.xml', '\n'.join(lines))
        self.write('pieces/door.xml', '<node/>')
        self.write('Cut.xml', '<screen name="Cut" bundle="ui/cut">\n<node>\n</screen>')
        screens = Templates(self.folder.name, self.faults)
        for name in screens.names():
            screens.flat(name)
        expected = [f'assets/screens/S.xml:{line}: {message}' for line, (_, message) in enumerate(SCREEN, 1) if message]
        self.assertCountEqual(self.faults.messages, ['assets/screens/Cut.xml:3: mismatched tag', *expected])

    def test_of_puppets(self):
        for index, (track, _) in enumerate(PUPPET):
            self.write(f'p{index}.puppet.json', '{"bones": [{"name": "bone"}], "slots": [],\n "animations": {"clip": '
                                                '{"length": 1, "bones": {\n  "bone": {' + track + '}}}}}')
        self.write('nameless.puppet.json', '{"bones": [{}], "slots": [], "animations": {}}')
        Puppets(self.folder.name, {}, self.faults)
        expected = [f'assets/puppets/p{index}.puppet.json:3: {message}'
                    for index, (_, message) in enumerate(PUPPET) if message]
        self.assertCountEqual(self.faults.messages, ['assets/puppets/nameless.puppet.json:1: something has no name', *expected])


class Packing(unittest.TestCase):
    def test_misses_a_deleted_bundle(self):
        with tempfile.TemporaryDirectory() as folder:
            font = os.path.join(folder, 'ANDROID', 'ab', 'font.ab')
            for _ in range(2):
                subprocess.run([sys.executable, '-B', os.path.join(TOOL, 'pack.py'), '--out', folder], check=True)
                os.remove(font)


if __name__ == '__main__':
    unittest.main()
