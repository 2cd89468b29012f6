"""The folder that the file host serves: tables with their versions, and the icons that the tables name."""
import hashlib
import json
import os
import shutil

from pages import render_all


def write_tables(tables, folder):
    """Each table's version comes from its contents, so that a changed table always reaches the players."""
    os.makedirs(folder, exist_ok=True)
    versions = []
    for name, text in sorted(tables.sources.items()):
        with open(os.path.join(folder, name + '.txt'), 'w', encoding='utf8') as file:
            file.write(text)
        versions.append({'name': name + '.txt', 'version': hashlib.md5(text.encode()).hexdigest()})
    with open(os.path.join(folder, 'version.txt'), 'w', encoding='utf8') as file:
        json.dump({'files': versions}, file, indent=1)


def icon_drawing(picture, pictures):
    """One pixel is one unit: a downloaded picture has no other way to tell its size."""
    width, height = pictures.sizes[picture]
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width:g}" height="{height:g}" '
            f'viewBox="0 0 {width:g} {height:g}"><defs>{pictures.sources([picture])}</defs>'
            f'<use href="{pictures.reference(picture)}" width="{width:g}" height="{height:g}"/></svg>')


def write_icons(icons, pictures, folder):
    rendered = render_all({picture: icon_drawing(picture, pictures) for picture in sorted(set(icons.values()))})
    for name, picture in icons.items():
        path = os.path.join(folder, name + '.png')
        os.makedirs(os.path.dirname(path), exist_ok=True)
        shutil.copyfile(rendered[picture], path)


def write_host(tables, icons, pictures, folder):
    write_tables(tables, os.path.join(folder, 'Config'))
    write_icons(icons, pictures, os.path.join(folder, 'Icon'))
    os.makedirs(os.path.join(folder, 'Hot'))
    with open(os.path.join(folder, 'Hot', 'version.txt'), 'w', encoding='utf8') as file:
        file.write('1')
