"""The folder that the file host serves: the tables, and the icons that they name."""
import os
import struct
import zlib

from pages import SCALE, render_all


def write_tables(tables, folder):
    os.makedirs(folder, exist_ok=True)
    for name, text in tables.sources.items():
        with open(os.path.join(folder, name + '.txt'), 'w', encoding='utf8') as file:
            file.write(text)


LARGE = 1000    # in units; such pictures fill a screen, and would be slow to load with more pixels


def density(icon, pictures):
    """Pixels for each unit."""
    return 1 if max(pictures.sizes[icon.picture]) >= LARGE else SCALE


def icon_drawing(icon, pictures):
    width, height = pictures.sizes[icon.picture]
    scale = density(icon, pictures) * (icon.width or width) / width
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width * scale:g}" height="{height * scale:g}" '
            f'viewBox="0 0 {width:g} {height:g}"><defs>{pictures.sources([icon.picture])}</defs>'
            f'<use href="{pictures.reference(icon.picture)}" width="{width:g}" height="{height:g}"/></svg>')


def with_density(png, pixels):
    """The file with a chunk that tells its pixels for each unit: as many dots for each one of a 96 dpi screen."""
    after_head = 33
    dots = round(pixels * 96 / 0.0254)
    chunk = b'pHYs' + struct.pack('>IIB', dots, dots, 1)
    return png[:after_head] + struct.pack('>I', 9) + chunk + struct.pack('>I', zlib.crc32(chunk)) + png[after_head:]


def write_icons(icons, pictures, folder):
    rendered = render_all({icon: icon_drawing(icon, pictures) for icon in sorted(set(icons.values()))})
    for name, icon in icons.items():
        path = os.path.join(folder, name + '.png')
        os.makedirs(os.path.dirname(path), exist_ok=True)
        with open(rendered[icon], 'rb') as source, open(path, 'wb') as target:
            target.write(with_density(source.read(), density(icon, pictures)))


def write_host(tables, icons, pictures, folder):
    write_tables(tables, os.path.join(folder, 'Config'))
    write_icons(icons, pictures, os.path.join(folder, 'Icon'))
    os.makedirs(os.path.join(folder, 'Hot'))
    with open(os.path.join(folder, 'Hot', 'version.txt'), 'w', encoding='utf8') as file:
        file.write('1')
