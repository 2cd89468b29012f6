"""Skeletal animations: checked, and given to the nodes that assets/puppets.json names."""
import json
import os

from reader import line_of
from templates import find

EASES = {'line', 'in', 'out', 'over', 'hold'}


class Puppets:
    def __init__(self, folder, list_file, pictures, faults):
        self.faults = faults
        self.texts, self.pictures, self.clips = {}, {}, {}
        for file in sorted(os.listdir(folder)):
            if file.endswith('.puppet.json'):
                self._read(os.path.join(folder, file), file, pictures)
        with open(list_file, encoding='utf8') as file:
            self.list_text = file.read()
        self.screens = json.loads(self.list_text)['screens']
        self.bodies = json.loads(self.list_text)['bodies']

    def _read(self, path, file, pictures):
        name, shown = file[:-len('.puppet.json')], f'assets/puppets/{file}'
        with open(path, encoding='utf8') as source:
            text = source.read()
        try:
            puppet = json.loads(text)
        except ValueError as error:
            self.faults.add(f'{shown}:{getattr(error, "lineno", 1)}', str(error))
            return

        def fault(word, message):
            self.faults.add(f'{shown}:{line_of(text, json.dumps(word))}', message)

        bones, used = set(), set()
        for bone in puppet['bones']:
            if bone.get('parent') and bone['parent'] not in bones:
                fault(bone['name'], f'bone {bone["name"]} stands before its parent {bone["parent"]}')
            bones.add(bone['name'])
        slots = {slot['name'] for slot in puppet['slots']}
        for slot in puppet['slots']:
            if slot['bone'] not in bones:
                fault(slot['name'], f'slot {slot["name"]} has no bone {slot["bone"]}')
            used.add(slot.get('picture', ''))
        for clip, animation in puppet['animations'].items():
            for bone in animation.get('bones', {}).keys() - bones:
                fault(bone, f'clip {clip} moves a bone {bone}, which does not exist')
            for slot, tracks in animation.get('slots', {}).items():
                if slot not in slots:
                    fault(slot, f'clip {clip} changes a slot {slot}, which does not exist')
                used.update(key[1] for key in tracks.get('picture', []))
        used.discard('')
        for picture in sorted(used):
            if picture not in pictures:
                fault(picture, f'there is no picture {picture}')
        self.texts[name] = text
        self.pictures[name] = {picture for picture in used if picture in pictures}
        self.clips[name] = set(puppet['animations'])
        if not puppet['slots']:
            self.clips[name].add('')    # moves nodes instead of pictures

    def moves_nodes(self, name):
        return '' in self.clips[name]

    def attach(self, screen):
        """Writes the puppets of a screen onto its nodes, so that the game needs no table of them."""
        for path, name in self.screens.get(screen.get('name'), {}).items():
            where = f'assets/puppets.json:{line_of(self.list_text, json.dumps(path))}'
            node = find(screen, path)
            if node is None:
                self.faults.add(where, f'{screen.get("name")} has no node {path}')
            elif name not in self.texts:
                self.faults.add(where, f'there is no puppet {name}')
            elif self.moves_nodes(name):
                node.attributes['moves'] = name
            else:
                node.attributes.setdefault('puppet', name)
                if node.tag == 'node':
                    node.tag = 'puppet'

    def check(self, screen):
        for element in screen.walk():
            name = element.get('puppet') or element.get('moves')
            if not name:
                continue
            if name not in self.texts:
                self.faults.add(element.where, f'there is no puppet {name}')
            elif element.get('play') and element.get('play') not in self.clips[name]:
                self.faults.add(element.where, f'puppet {name} has no clip {element.get("play")}')
