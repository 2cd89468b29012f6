"""The contents that the game's code names by their numbers, written like 122_text (core/content/content_ids.h)."""
import os
import re

NAMED = re.compile(r'(?<!["\w])(\d+)_(text|sound|define|item)\b')    # not the tables' files, as "00_define.txt"
TABLES = {'sound': '08_Sound', 'define': '00_define', 'item': '00_All'}
NO_CODE = {'assets', 'build', 'tests', 'tools'}


def named_ids(project):
    """Each (kind, number) with the first place that names it."""
    found = {}
    for folder, folders, files in os.walk(project):
        folders[:] = sorted(name for name in folders if name not in NO_CODE and not name.startswith('.'))
        for name in sorted(files):
            if not name.endswith(('.cpp', '.h')):
                continue
            path = os.path.join(folder, name)
            with open(path, encoding='utf8') as file:
                for number, line in enumerate(file, 1):
                    for match in NAMED.finditer(line.partition('//')[0]):
                        key = match.group(2), int(match.group(1))
                        found.setdefault(key, f'{os.path.relpath(path, project)}:{number}')
    return found


def check_code(ids, tables, texts, faults):
    for (kind, number), where in ids.items():
        if kind == 'text':
            texts.need(number, where)
        elif number not in tables.rows[TABLES[kind]]:
            faults.add(where, f'{TABLES[kind]} has no row {number}')
