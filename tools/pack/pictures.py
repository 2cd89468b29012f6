"""The picture sources: every <symbol> of assets/pictures is one picture, its viewBox its size in design units."""
import os
import re

from reader import read_xml

SIZE = re.compile(r'(?:-?[\d.]+\s+){2}[\d.]*[1-9][\d.]*\s+[\d.]*[1-9][\d.]*')
REFERENCE = re.compile(r'(?:url\()?#([^)]+)\)?')


def references(element):
    """The ids that an element points to, as href="#id" or fill="url(#id)"."""
    found = (REFERENCE.fullmatch(value) for name, value in element.attributes.items()
             if name == 'href' or value.startswith('url('))
    return [match.group(1) for match in found if match]


class Pictures:
    def __init__(self, folder, faults):
        self.faults = faults
        self.files = {}   # file -> {id: element}
        self.owner = {}   # picture -> file
        self.sizes = {}   # picture -> (width, height)
        for name in sorted(os.listdir(folder)):
            if name.endswith('.svg'):
                self._read(os.path.join(folder, name), name[:-4])
        self._check_references()

    def _read(self, path, file):
        root = read_xml(path, f'assets/pictures/{file}.svg', self.faults)
        if root is None:
            return
        ids = self.files[file] = {}
        for element in root.walk():
            name = element.get('id')
            if not name:
                continue
            if name in ids:
                self.faults.add(element.where, f'id {name} is used twice')
            ids[name] = element
            if element.tag == 'symbol' and element.get('viewBox'):
                if name in self.owner:
                    self.faults.add(element.where, f'picture {name} also exists in {self.owner[name]}.svg')
                    continue
                if not SIZE.fullmatch(element.get('viewBox')):
                    self.faults.add(element.where, f'the viewBox of {name} is not four numbers with a size')
                    continue
                self.owner[name] = file
                self.sizes[name] = tuple(float(part) for part in element.get('viewBox').split()[2:])

    def _check_references(self):
        for file, ids in self.files.items():
            for element in {id(part): part for root in ids.values() for part in root.walk()}.values():
                for name in references(element):
                    if self.find(file, name) is None:
                        self.faults.add(element.where, f'nothing has the id {name}')

    def __contains__(self, name):
        return name in self.owner

    def find(self, file, name):
        """An id means the element of its own file first, then that of any other."""
        if name in self.files[file]:
            return file, self.files[file][name]
        for other, ids in self.files.items():
            if name in ids:
                return other, ids[name]
        return None

    def sources(self, names):
        """Only the definitions that these pictures need. Ids get their file's name, since files may share some."""
        out, seen, waiting = [], set(), [(self.owner[name], name) for name in names]
        while waiting:
            key = waiting.pop()
            if key in seen:
                continue
            seen.add(key)
            file, name = key
            element = self.files[file][name].copy()
            for part in element.walk():
                if part.get('id'):
                    if part is not element:
                        seen.add((file, part.get('id')))
                    part.attributes['id'] = f'{file}.{part.get("id")}'
                for name in references(part):
                    owner, _ = self.find(file, name)
                    waiting.append((owner, name))
                    for attribute, value in part.attributes.items():
                        if value in (f'#{name}', f'url(#{name})'):
                            part.attributes[attribute] = value.replace('#', f'#{owner}.')
            out.append((key, element))
        inside = {part.get('id') for _, element in out for part in element.walk() if part is not element}
        return ''.join(element.write(step='') for _, element in sorted(out, key=lambda pair: pair[0])
                       if element.get('id') not in inside)

    def reference(self, name):
        return f'#{self.owner[name]}.{name}'
