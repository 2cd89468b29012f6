"""Skeletal animations, with the pictures that they show."""
import json
import os

from reader import line_of, read_json


# How many numbers follow the time in a track's keys; an easing may end them.
TRACKS = {'move': 2, 'scale': 2, 'turn': 1, 'alpha': 1}
EASINGS = {'both', 'line', 'hold', 'in', 'out', 'over'}


def mistake_in(name, keys):
    """What is wrong with a track, or none."""
    if name == 'picture':
        right = all(len(key) == 2 and isinstance(key[1], str) for key in keys)
    elif name in TRACKS:
        count = TRACKS[name] + 1
        right = all(all(isinstance(number, (int, float)) for number in key[:count]) and len(key) >= count
                    and (len(key) == count or key[count:] in [[easing] for easing in EASINGS]) for key in keys)
    else:
        return f'there is no track {name}'
    if not right:
        return f'a key of {name} is not [time, {"picture" if name == "picture" else "numbers, easing"}]'
    if [key[0] for key in keys] != sorted(key[0] for key in keys):
        return f'the keys of {name} are out of order'
    return None


class Puppets:
    def __init__(self, folder, pictures, faults):
        self.faults = faults
        self.texts, self.pictures, self.clips = {}, {}, {}
        for file in sorted(os.listdir(folder)):
            if file.endswith('.puppet.json'):
                try:
                    self._read(os.path.join(folder, file), file, pictures)
                except KeyError as missing:
                    faults.add(f'assets/puppets/{file}:1', f'something has no {missing.args[0]}')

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
            if not isinstance(animation['length'], (int, float)):
                fault('animations', clip, f'the length of {clip} is no number')
            for part, tracks in [*animation.get('bones', {}).items(), *animation.get('slots', {}).items()]:
                for track, keys in tracks.items():
                    if message := mistake_in(track, keys):
                        fault(clip, part, f'{clip}, {part}: {message}')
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
