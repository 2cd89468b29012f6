"""Decides which asset goes into which bundle."""
import json
import os

from archive import Bundle
from pages import FULL_SCREEN
from reader import Element, line_of, read_json

NOTO = '/usr/share/fonts/truetype/noto/'
# What players write in besides the game's own languages: the four letters that stand for a script, and its font.
# Cyrillic brings Greek along, and the rarer Latin letters.
SCRIPTS = {
    'Adlm': 'NotoSansAdlam', 'Armn': 'NotoSansArmenian', 'Bali': 'NotoSansBalinese', 'Beng': 'NotoSansBengali',
    'Cans': 'NotoSansCanadianAboriginal', 'Cham': 'NotoSansCham', 'Cher': 'NotoSansCherokee', 'Cyrl': 'NotoSans',
    'Deva': 'NotoSansDevanagari', 'Ethi': 'NotoSansEthiopic', 'Geor': 'NotoSansGeorgian', 'Gujr': 'NotoSansGujarati',
    'Guru': 'NotoSansGurmukhi', 'Hebr': 'NotoSansHebrew', 'Java': 'NotoSansJavanese', 'Khmr': 'NotoSansKhmer',
    'Knda': 'NotoSansKannada', 'Laoo': 'NotoSansLao', 'Lisu': 'NotoSansLisu', 'Mlym': 'NotoSansMalayalam',
    'Mtei': 'NotoSansMeeteiMayek', 'Mymr': 'NotoSansMyanmar', 'Olck': 'NotoSansOlChiki', 'Orya': 'NotoSansOriya',
    'Sinh': 'NotoSansSinhala', 'Sund': 'NotoSansSundanese', 'Taml': 'NotoSansTamil', 'Telu': 'NotoSansTelugu',
    'Thaa': 'NotoSansThaana', 'Tibt': 'NotoSerifTibetan',
}
# Many players never see an emoji or another script: the game fetches these with the first letter that needs them.
FONTS = {
    'font': ['/usr/share/fonts/truetype/quicksand/Quicksand-Bold.ttf', f'{NOTO}NotoSansThai-Bold.ttf',
             f'{NOTO}NotoSansArabic-Bold.ttf', '/usr/share/fonts-droid-fallback/truetype/DroidSansFallback.ttf'],
    'emoji': [f'{NOTO}NotoColorEmoji.ttf'],
    **{f'font/{script}': [f'{NOTO}{font}-Bold.ttf'] for script, font in SCRIPTS.items()},
}


class Plan:
    def __init__(self, assets, pictures, puppets, faults):
        self.assets, self.pictures, self.puppets, self.faults = assets, pictures, puppets, faults
        self.bundles = {}
        self.users = {}    # picture -> bundles whose screens and puppets show it
        self.asked_text, self.asked = read_json(os.path.join(assets, 'bundles.json'), 'assets/bundles.json', faults)

    def bundle(self, name):
        return self.bundles.setdefault(name, Bundle(name))

    def add_screen(self, name, screen):
        """A screen with its puppets; what it shows is placed when all screens are known."""
        bundle = self.bundle(name)
        kind = 'scene' if name.startswith('scene/') else 'template'
        bundle.texts[f'{kind}/{screen.get("name")}.xml'] = screen.write()
        bundle.needs.add('font')
        for element in screen.walk():
            if element.get('picture'):
                self._show(name, element.get('picture'), element.where)
            if element.tag == 'part' and element.get('atlas'):
                for picture in self.pictures.sizes:
                    if picture.startswith(element.get('atlas') + '-'):
                        self._show(name, picture, element.where)
            for attribute in ('puppet', 'moves'):
                if element.get(attribute) in self.puppets.texts:
                    self.add_puppet(name, element.get(attribute))

    def add_puppet(self, name, puppet):
        self.bundle(name).texts[f'puppet/{puppet}.json'] = self.puppets.texts[puppet]
        for picture in self.puppets.pictures[puppet]:
            self._show(name, picture, puppet)

    def add_avatars(self):
        """The bodies of the players' figures, each in a bundle of its own: a screen whose child "spine" is the puppet."""
        for body, puppet in self.asked.get('avatars', {}).items():
            if puppet not in self.puppets.texts:
                self.faults.add(self._asked_place(puppet), f'there is no puppet {puppet}')
                continue
            screen = Element('screen', {'name': f'avatar_{body}'})
            screen.children = [Element('puppet', {'name': 'spine', 'puppet': puppet})]
            self.add_screen(f'prefabs/avatar/{body}', screen)

    def _asked_place(self, word):
        return f'assets/bundles.json:{line_of(self.asked_text, json.dumps(word))}'

    def _show(self, bundle, picture, where):
        if picture in self.pictures:
            self.users.setdefault(picture, set()).add(bundle)
        else:
            self.faults.add(where, f'there is no picture {picture}')

    def place_pictures(self):
        """A picture that one bundle shows lies in it; a shared one lies in the bundle of its source file, and a
        shared background in a bundle of its own. Pictures that the game loads by name have their place already."""
        homes = {}
        for name, asked in self.asked.get('pictures', {}).items():
            for alias, picture in asked.items():
                if picture not in self.pictures:
                    self.faults.add(self._asked_place(picture), f'there is no picture {picture}')
                    continue
                homes[picture] = name
                self.bundle(name).pictures.setdefault(picture, []).append(alias)
        for picture, users in sorted(self.users.items()):
            if picture not in homes:
                shared = picture if self.pictures.sizes[picture][1] >= FULL_SCREEN else self.pictures.owner[picture]
                homes[picture] = next(iter(users)) if len(users) == 1 else f'atlas/{shared}'
                self.bundle(homes[picture]).pictures[picture] = []
            for user in users - {homes[picture]}:
                self.bundle(user).needs.add(homes[picture])

    def add_fonts(self):
        for bundle, path in [(bundle, path) for bundle, paths in FONTS.items() for path in paths]:
            if os.path.exists(path):
                name = os.path.basename(bundle) + '.ttf' if bundle.startswith('font/') else os.path.basename(path)
                self.bundle(bundle).files[f'font/{name}'] = path
            else:
                self.faults.add(path, 'this font is not installed (tools/install_packages.sh installs it)')

    def add_files(self, name, kind, folder, suffixes):
        """All files of a folder as they are, as assets of one kind."""
        for file in sorted(os.listdir(os.path.join(self.assets, folder))):
            if file.endswith(suffixes):
                self.bundle(name).files[f'{kind}/{file}'] = os.path.join(self.assets, folder, file)
