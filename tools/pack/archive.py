"""A bundle: a zip archive with one folder per kind of asset, named by its path below the bundle folder."""
import hashlib
import json
import os
import zipfile

SUFFIX = '.ab'


class Bundle:
    def __init__(self, name):
        self.name = name
        self.texts = {}       # path in the archive -> text
        self.files = {}       # path in the archive -> file to copy
        self.pictures = {}    # picture -> further names under which the game asks for it
        self.needs = set()    # names of other bundles

    @property
    def short_name(self):
        return self.name.rsplit('/', 1)[-1]

    def add_atlas(self, pages, paths, sizes):
        """Pages as laid out, with the paths of their rendered files."""
        names = [f'{self.short_name}-{index}.png' for index in range(len(pages))]
        sprites = {}
        for index, page in enumerate(pages):
            self.files[f'atlas/{names[index]}'] = paths[index]
            for picture, (x, y, w, h) in page.items():
                place = {'page': index, 'x': x, 'y': y, 'w': w, 'h': h, 'units': list(sizes[picture])}
                for name in [picture, *self.pictures[picture]]:
                    sprites[name] = place
        atlas = {'pages': names, 'sprites': dict(sorted(sprites.items()))}
        self.texts[f'atlas/{self.short_name}.json'] = json.dumps(atlas, separators=(',', ':'))

    def write(self, folder):
        """Writes the archive; equal contents give an equal file, whenever they are packed."""
        path = os.path.join(folder, self.name + ('' if self.name == 'ab' else SUFFIX))
        os.makedirs(os.path.dirname(path), exist_ok=True)
        with zipfile.ZipFile(path, 'w', zipfile.ZIP_STORED) as archive:
            for name in sorted([*self.texts, *self.files]):
                entry = zipfile.ZipInfo(name, (1980, 1, 1, 0, 0, 0))
                entry.external_attr = 0o644 << 16
                if name in self.texts:
                    archive.writestr(entry, self.texts[name])
                else:
                    with open(self.files[name], 'rb') as file:
                        archive.writestr(entry, file.read())
        return path


def manifest(bundles):
    """Which bundles each one needs, directly or not."""
    def all_needs(name, found):
        for other in bundles[name].needs - found:
            found.add(other)
            all_needs(other, found)
        return found
    needs = {name + SUFFIX: sorted(other + SUFFIX for other in all_needs(name, set()) - {name})
             for name in sorted(bundles)}
    listing = Bundle('ab')
    listing.texts['manifest/AssetBundleManifest.json'] = json.dumps(needs, indent=1)
    return listing


def file_list(version, folder, paths):
    """The text of files.txt: the version, then path|kilobytes|digest of every bundle."""
    lines = [version]
    for path in sorted(paths):
        with open(path, 'rb') as file:
            digest = hashlib.md5(file.read()).hexdigest()
        lines.append(f'{os.path.relpath(path, folder)}|{os.path.getsize(path) / 1024:.2f}|{digest}')
    return '\n'.join(lines) + '\n'
