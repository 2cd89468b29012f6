"""The folder that the file host serves: the tables, and the icons that they name."""
import os
import shutil

from pages import render_all


def write_tables(tables, folder):
    os.makedirs(folder, exist_ok=True)
    for name, text in tables.sources.items():
        with open(os.path.join(folder, name + '.txt'), 'w', encoding='utf8') as file:
            file.write(text)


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
