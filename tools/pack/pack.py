#!/usr/bin/python3
"""Packs assets/ into the bundles that the game loads, and the folder of the file host.

  tools/pack/pack.py [--out build/bundles]

Every mistake in a screen, picture, puppet, table or text is reported with its file and line.
"""
import argparse
import fcntl
import hashlib
import json
import os
import shutil
import sys
from typing import NamedTuple

from archive import file_list, manifest
from host import write_host
from pages import drawing, lay_out, render_all
from pictures import Pictures
from plan import FONTS, Plan
from puppets import Puppets
from reader import Faults, line_of, read_json
from sources import check_code, named_ids
from tables import Tables, Texts
from templates import Templates

VERSION = '202208171107'
PROJECT = os.path.dirname(os.path.dirname(os.path.dirname(os.path.abspath(__file__))))
ASSETS = os.path.join(PROJECT, 'assets')


def fingerprint():
    """Of everything that the bundles are made from and checked against."""
    digest = hashlib.sha256(repr(sorted(named_ids(PROJECT))).encode())
    paths = [path for fonts in FONTS.values() for path in fonts if os.path.exists(path)]
    for folder in (ASSETS, os.path.dirname(os.path.abspath(__file__))):
        for place, folders, files in os.walk(folder):
            folders[:] = sorted(name for name in folders if name not in ('__pycache__', 'readme'))
            paths += [os.path.join(place, name) for name in sorted(files)]
    for path in paths:
        digest.update(path.encode())
        with open(path, 'rb') as file:
            digest.update(hashlib.sha256(file.read()).digest())
    return digest.hexdigest()


def listing(out):
    """The names of all bundles and of the file host's files, so that a deleted one is missed."""
    names = sorted(os.path.relpath(os.path.join(place, name), out)
                   for place, _, files in os.walk(out) for name in files if not name.startswith('.'))
    return '\n'.join(['', *names])


def asset(*path):
    return os.path.join(ASSETS, *path)


class Icon(NamedTuple):
    """A picture to download. It is as wide as its drawing, or as many units as the file says."""
    picture: str
    width: int = 0


class Contents:
    """Everything in assets/, read and checked."""

    def __init__(self, faults):
        self.pictures = Pictures(asset('pictures'), faults)
        self.puppets = Puppets(asset('puppets'), self.pictures, faults)
        self.templates = Templates(asset('screens'), faults)
        self.texts = Texts(asset('texts'), faults)
        self.tables = Tables(asset('tables'), faults)
        text, entries = read_json(asset('icons.json'), 'assets/icons.json', faults)
        self.icons = {name: Icon(*entry) if isinstance(entry, list) else Icon(entry) for name, entry in entries.items()}
        for name, icon in self.icons.items():
            if icon.picture not in self.pictures:
                faults.add(f'assets/icons.json:{line_of(text, json.dumps(name))}', f'there is no picture {icon.picture}')
        clips = {name[:-4] for name in os.listdir(asset('sounds')) if name.endswith('.ogg')}
        if self.icons:
            self.tables.check(self.texts, self.icons, clips)
            check_code(named_ids(PROJECT), self.tables, self.texts, faults)


def make_plan(contents, faults):
    plan = Plan(ASSETS, contents.pictures, contents.puppets, faults)
    for name in contents.templates.names():
        screen = contents.templates.flat(name)
        if screen is None:
            continue
        contents.puppets.check(screen)
        contents.texts.check_screen(screen)
        plan.add_screen(contents.templates.read(name).get('bundle'), screen)
    plan.add_avatars()
    plan.place_pictures()
    plan.add_fonts()
    plan.add_files('sound', 'clip', 'sounds', '.ogg')
    plan.add_files('text/language', 'text', 'texts', '.json')
    plan.add_files('text/violate', 'text', 'texts', 'keyword.txt')
    plan.add_files('material', 'material', 'materials', '.json')
    plan.add_files('scene/entrance', 'curve', 'curves', '.json')
    return plan


def write_bundles(plan, folder):
    layouts, drawings = {}, {}
    for name, bundle in plan.bundles.items():
        if bundle.pictures:
            layouts[name] = lay_out(sorted(bundle.pictures), plan.pictures.sizes)
            for index, page in enumerate(layouts[name]):
                drawings[name, index] = drawing(page, plan.pictures)
    rendered = render_all(drawings)
    for name, pages in layouts.items():
        paths = [rendered[name, index] for index in range(len(pages))]
        plan.bundles[name].add_atlas(pages, paths, plan.pictures.sizes)
    written = [bundle.write(folder) for bundle in [*plan.bundles.values(), manifest(plan.bundles)]]
    with open(os.path.join(folder, 'files.txt'), 'w', encoding='utf8') as file:
        file.write(file_list(VERSION, folder, written))


def pack(out, faults):
    contents = Contents(faults)
    plan = make_plan(contents, faults)
    if faults.messages:
        return
    fresh = os.path.join(out, '.new')
    shutil.rmtree(fresh, ignore_errors=True)
    write_bundles(plan, os.path.join(fresh, 'ANDROID', 'ab'))
    write_host(contents.tables, contents.icons, contents.pictures, os.path.join(fresh, 'host'))
    for name in os.listdir(fresh):    # all at once, so that a running game never meets half a set
        shutil.rmtree(os.path.join(out, name), ignore_errors=True)
        os.rename(os.path.join(fresh, name), os.path.join(out, name))
    os.rmdir(fresh)


def main():
    parser = argparse.ArgumentParser(description='Packs assets/ into the bundles of the game.')
    parser.add_argument('--out', default=os.path.join(PROJECT, 'build', 'bundles'))
    out = os.path.abspath(parser.parse_args().out)
    os.makedirs(out, exist_ok=True)
    with open(os.path.join(out, '.lock'), 'w', encoding='utf8') as lock:
        fcntl.flock(lock, fcntl.LOCK_EX)    # both build folders share these bundles
        stamp, state = os.path.join(out, '.packed'), fingerprint()
        if os.path.exists(stamp):
            with open(stamp, encoding='utf8') as file:
                if file.read() == state + listing(out):
                    return 0
            os.remove(stamp)
        faults = Faults()
        pack(out, faults)
        if faults.messages:
            print('\n'.join(faults.messages), file=sys.stderr)
            return 1
        with open(stamp, 'w', encoding='utf8') as file:
            file.write(state + listing(out))
    return 0


if __name__ == '__main__':
    sys.exit(main())
