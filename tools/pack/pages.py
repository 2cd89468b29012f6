"""Atlas pages: pictures laid out side by side in one SVG file, which one call of rsvg-convert renders."""
import hashlib
import math
import os
import subprocess
import threading
from concurrent.futures import ThreadPoolExecutor

PAGE = 1024
PADDING = 2
GRID = 8               # pictures begin on it, so that pages can be halved three times without mixing neighbours
SCALE = 2
FULL_SCREEN = 1600     # pictures of this height fill the screen
FULL_SCREEN_SCALE = 1.5


def pixels(size):
    scale = FULL_SCREEN_SCALE if size[1] >= FULL_SCREEN else SCALE
    return math.ceil(size[0] * scale), math.ceil(size[1] * scale)


def on_grid(place):
    return math.ceil(place / GRID) * GRID


def lay_out(names, sizes):
    """Pages of {name: (x, y, w, h)}: rows of falling height; a full-screen picture gets a page of its own."""
    pages = [{name: (0, 0, *pixels(sizes[name]))} for name in names if sizes[name][1] >= FULL_SCREEN]
    small = sorted((name for name in names if sizes[name][1] < FULL_SCREEN),
                   key=lambda name: (-pixels(sizes[name])[1], name))
    if not small:
        return pages
    area = sum(on_grid(w + PADDING) * on_grid(h + PADDING) for w, h in (pixels(sizes[name]) for name in small))
    widest = max(pixels(sizes[name])[0] for name in small) + PADDING
    width = min(PAGE, max(widest, math.ceil(math.sqrt(area * 1.05))))
    page, x, y, row = {}, 0, 0, 0
    for name in small:
        w, h = pixels(sizes[name])
        if x and x + w + PADDING > width:
            x, y, row = 0, on_grid(y + row + PADDING), 0
        if y and y + h + PADDING > PAGE:
            pages.append(page)
            page, x, y, row = {}, 0, 0, 0
        page[name] = (x, y, w, h)
        x, row = on_grid(x + w + PADDING), max(row, h)
    return pages + [page]


def drawing(page, pictures):
    """The page as SVG text."""
    width, height = max(x + w for x, y, w, h in page.values()), max(y + h for x, y, w, h in page.values())
    if len(page) > 1:
        width, height = on_grid(width), on_grid(height)
    # The inner <svg> cuts what a picture draws beyond its own field, else its neighbours would show it.
    places = ''.join(f'<svg x="{x}" y="{y}" width="{w}" height="{h}"><use href="{pictures.reference(name)}" '
                     f'width="{w}" height="{h}"/></svg>' for name, (x, y, w, h) in page.items())
    return (f'<svg xmlns="http://www.w3.org/2000/svg" width="{width}" height="{height}" '
            f'viewBox="0 0 {width} {height}"><defs>{pictures.sources(list(page))}</defs>{places}</svg>')


def cache_folder():
    base = os.environ.get('XDG_CACHE_HOME') or os.path.join(os.path.expanduser('~'), '.cache')
    return os.path.join(base, 'wool_duel', 'pages')


def render(svg):
    """The path of the rendered PNG file; a drawing that was rendered before comes from the cache."""
    folder = cache_folder()
    path = os.path.join(folder, hashlib.sha256(svg.encode()).hexdigest() + '.png')
    if os.path.exists(path):
        return path
    os.makedirs(folder, exist_ok=True)
    part = f'{path}.{os.getpid()}.{threading.get_ident()}'
    subprocess.run(['nice', 'rsvg-convert', '--unlimited', '-o', part], input=svg.encode(), check=True)
    os.replace(part, path)
    return path


def render_all(drawings):
    """Renders {key: svg} with all cores; gives {key: path}."""
    with ThreadPoolExecutor(os.cpu_count()) as workers:
        return dict(zip(drawings, workers.map(render, drawings.values())))
