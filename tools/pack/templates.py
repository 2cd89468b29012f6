"""Screens and scenes: their shared pieces put in place, checked, and with their puppets attached."""
import os
import re

from reader import Element, read_xml

ANY_NODE = set('name at size anchor inset pivot scale turn alpha hidden clip radius hits layout gap pad columns fit '
               'template puppet moves play time canvas camera'.split())
FILLED = set('picture box color filled from grey lip stitch shine shadow pressed'.split())
ATTRIBUTES = {
    'node': ANY_NODE,
    'image': ANY_NODE | FILLED,
    'button': ANY_NODE | FILLED,
    'toggle': ANY_NODE | FILLED | {'group', 'on'},
    'input': ANY_NODE | FILLED | {'text'},
    'text': ANY_NODE | {'text', 'font', 'color', 'outline', 'thick', 'shadow-color', 'align', 'wrap', 'shrink'},
    'puppet': ANY_NODE,
}
ROOT = {'name', 'bundle', 'behind', 'piece'}     # "behind" is what the viewer shows beneath the screen
PREVIEW = {'copies', 'step'}            # how often and where the viewer repeats a list's cell
NUMBERS = {'at': 2, 'size': 2, 'inset': 4, 'pivot': 2, 'scale': 2, 'gap': 2, 'pad': 4, 'turn': 1, 'alpha': 1, 'radius': 1,
           'columns': 1, 'canvas': 1, 'font': 1, 'thick': 1, 'lip': 1, 'filled': 1, 'time': 1}
BOXES = set('coral teal gold green lilac sky cream mute'.split())
COLOR = re.compile('#[0-9A-Fa-f]{6}')
WORDS = {'layout': ('row', 'column', 'grid'), 'fit': ('x', 'y', 'both'), 'align': ('left', 'center', 'right'),
         'from': ('left', 'bottom')}
WORDS.update(dict.fromkeys('hidden clip template wrap shrink grey pressed on hits stitch shine shadow'.split(), ('yes', 'no')))
ANCHORS = set('center top bottom left right top-left top-right bottom-left bottom-right fill fill-x fill-y'.split())
WORD = re.compile(r'\{(\w+)(?:=([^}]*))?\}')


def is_number(text):
    return re.fullmatch(r'-?\d*\.?\d+', text) is not None


class Templates:
    def __init__(self, folder, faults):
        self.folder, self.faults = folder, faults
        self.files = {}

    def names(self):
        return sorted(name[:-4] for name in os.listdir(self.folder) if name.endswith('.xml'))

    def read(self, name):
        """A file's own tree; `name` is relative to the folder of the screens."""
        if name not in self.files:
            path = os.path.normpath(os.path.join(self.folder, name + '.xml'))
            shown = os.path.normpath(f'assets/screens/{name}.xml')
            self.files[name] = read_xml(path, shown, self.faults) if os.path.exists(path) else None
        return self.files[name]

    def flat(self, name):
        """A whole screen without any `use`."""
        root = self.read(name)
        if root is None:
            return None
        if root.tag != 'screen' or root.get('name') != name or not root.get('bundle'):
            self.faults.add(root.where, f'the root must be <screen name="{name}" bundle="...">')
            return None
        for attribute in root.attributes.keys() - ROOT:
            self.faults.add(root.where, f'screen has no attribute {attribute}')
        children = root.children
        if root.get('piece'):
            children = self._piece(Element('use', {'piece': root.get('piece')}, root.where)).children
        kept = {attribute: value for attribute, value in root.attributes.items() if attribute in ('name', 'behind')}
        screen = Element('screen', kept, root.where)
        try:
            screen.children = [self._flatten(child) for child in children]
        except RecursionError:
            self.faults.add(root.where, 'a piece uses itself')
        self._check_names(screen)
        return screen

    def _flatten(self, element):
        if element.tag == 'use':
            return self._flatten(self._piece(element))
        if element.tag == 'part':    # a component with values of its own
            if not element.get('type'):
                self.faults.add(element.where, 'a part needs a type')
            return element
        flat = Element(element.tag, {}, element.where)
        known = ATTRIBUTES.get(element.tag)
        if known is None:
            self.faults.add(element.where, f'there is no element {element.tag}')
            return flat
        for name, value in element.attributes.items():
            if name in known or name in PREVIEW:
                if value:
                    flat.attributes[name] = value
            else:
                self.faults.add(element.where, f'{element.tag} has no attribute {name}')
        if not flat.get('layout') and not flat.get('copies'):
            flat.attributes.pop('columns', None)
        self._check_values(flat)
        flat.children = [self._flatten(child) for child in element.children]
        self._check_names(flat)
        return flat

    def _piece(self, use):
        """The piece's tree with the attributes of the place where it is used."""
        name = use.get('piece', '')
        source = self.read(os.path.normpath(f'pieces/{name}'))
        if source is None:
            self.faults.add(use.where, f'there is no piece {name}')
            return Element('node', {}, use.where)
        piece, words = source.copy(), set()

        def fill(match):
            words.add(match.group(1))
            return use.get(match.group(1), match.group(2) or '')

        for element in piece.walk():
            for attribute, value in element.attributes.items():
                if '{' in value:
                    element.attributes[attribute] = WORD.sub(fill, value)
        if piece.tag == 'screen':
            piece.tag = 'node'
            piece.attributes = {} if use.get('size') or use.get('anchor') else {'anchor': 'fill'}
        known = ATTRIBUTES.get(piece.tag, set()) | PREVIEW | ({'piece'} if piece.tag == 'use' else set())
        for attribute, value in use.attributes.items():
            if attribute == 'piece':
                continue
            if attribute in known:
                piece.attributes[attribute] = value
            elif attribute not in words:
                self.faults.add(use.where, f'piece {name} has no {attribute}')
        piece.children += use.children
        return piece

    def _check_values(self, element):
        for attribute in WORDS.keys() & element.attributes.keys():
            if element.get(attribute) not in WORDS[attribute]:
                self.faults.add(element.where, f'{attribute} is {" or ".join(WORDS[attribute])}, not {element.get(attribute)}')
        for attribute in NUMBERS.keys() & element.attributes.keys():
            values = element.get(attribute).split()
            if len(values) not in (1, NUMBERS[attribute]) or not all(map(is_number, values)):
                self.faults.add(element.where, f'{attribute}="{element.get(attribute)}" is not {NUMBERS[attribute]} numbers')
        for attribute in ('color', 'outline', 'shadow-color'):
            if not COLOR.fullmatch(element.get(attribute, '#000000')):
                self.faults.add(element.where, f'{attribute} is #RRGGBB, not {element.get(attribute)}')
        if element.get('box', 'cream') not in BOXES:
            self.faults.add(element.where, f'there is no box {element.get("box")}')
        for word in element.get('anchor', '').split():
            if word not in ANCHORS:
                self.faults.add(element.where, f'there is no anchor {word}')

    def _check_names(self, parent):
        seen = set()
        for child in parent.children:
            name = child.get('name')
            if name in seen:
                self.faults.add(child.where, f'a second child called {name}, which a look-up by name never finds')
            if name:
                seen.add(name)
        if parent.get('camera') and parent.get('camera') not in seen:
            self.faults.add(parent.where, f'there is no child {parent.get("camera")}')
