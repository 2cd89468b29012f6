"""Skeletal animations, with the pictures that they show."""
import json
import os

from reader import line_of, read_json


class Puppets:
    def __init__(self, folder, pictures, faults):
        self.faults = faults
        self.texts, self.pictures, self.clips = {}, {}, {}
        for file in sorted(os.listdir(folder)):
            if file.endswith('.puppet.json'):
                self._read(os.path.join(folder, file), file, pictures)

    def _read(self, path, file, pictures):
        name, shown = file[:-len('.puppet.json')], f'assets/puppets/{file}'
        text, puppet = read_json(path, shown, self.faults)
        if not puppet:
            return

        def fault(section, word, message):
            self.faults.add(f'{shown}:{line_of(text, json.dumps(word), json.dumps(section))}', message)

        bones, used = set(), set()
        for bone in puppet['bones']:
            if bone.get('parent') and bone['parent'] not in bones:
                fault('bones', bone['name'], f'bone {bone["name"]} stands before its parent {bone["parent"]}')
            bones.add(bone['name'])
        slots = {slot['name'] for slot in puppet['slots']}
        for slot in puppet['slots']:
            if slot['bone'] not in bones:
                fault('slots', slot['name'], f'slot {slot["name"]} has no bone {slot["bone"]}')
            used.add(slot.get('picture', ''))
        for clip, animation in puppet['animations'].items():
            for bone in animation.get('bones', {}).keys() - bones:
                fault('animations', bone, f'clip {clip} moves a bone {bone}, which does not exist')
            for slot, tracks in animation.get('slots', {}).items():
                if slot not in slots:
                    fault('animations', slot, f'clip {clip} changes a slot {slot}, which does not exist')
                used.update(key[1] for key in tracks.get('picture', []))
        used.discard('')
        for picture in sorted(used):
            if picture not in pictures:
                fault('slots', picture, f'there is no picture {picture}')
        self.texts[name] = text
        self.pictures[name] = {picture for picture in used if picture in pictures}
        self.clips[name] = set(puppet['animations'])

    def check(self, screen):
        for element in screen.walk():
            name = element.get('puppet') or element.get('moves')
            if not name:
                continue
            if name not in self.texts:
                self.faults.add(element.where, f'there is no puppet {name}')
            elif element.get('play') and element.get('play') not in self.clips[name]:
                self.faults.add(element.where, f'puppet {name} has no clip {element.get("play")}')
