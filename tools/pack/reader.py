"""XML files read into plain elements that know their file and line, and the list of mistakes found in them."""
import json
from xml.parsers import expat
from xml.sax.saxutils import escape, quoteattr


class Faults:
    """Collects every mistake, so that one run shows all of them."""

    def __init__(self):
        self.messages = []

    def add(self, where, message):
        line = f'{where}: {message}'
        if line not in self.messages:
            self.messages.append(line)


class Element:
    __slots__ = ('tag', 'attributes', 'children', 'text', 'where')

    def __init__(self, tag, attributes, where='', text=''):
        self.tag, self.attributes, self.where = tag, attributes, where
        self.children, self.text = [], text

    def get(self, name, default=None):
        return self.attributes.get(name, default)

    def copy(self):
        twin = Element(self.tag, dict(self.attributes), self.where, self.text)
        twin.children = [child.copy() for child in self.children]
        return twin

    def walk(self):
        yield self
        for child in self.children:
            yield from child.walk()

    def write(self, indent='', step=' '):
        """The element as XML text; no step puts everything on one line."""
        end = '\n' if step else ''
        attributes = ''.join(f' {name}={quoteattr(value)}' for name, value in self.attributes.items())
        if not self.children and not self.text:
            return f'{indent}<{self.tag}{attributes}/>{end}'
        inner = ''.join(child.write(indent + step if step else '', step) for child in self.children)
        return f'{indent}<{self.tag}{attributes}>{escape(self.text)}{end}{inner}{indent}</{self.tag}>{end}'


def read_xml(path, shown, faults):
    """The root element of a file, or none after a mistake; `shown` is the file's name in messages."""
    parser = expat.ParserCreate()
    parser.buffer_text = True
    open_elements, roots = [], []

    def start(tag, attributes):
        element = Element(tag, attributes, f'{shown}:{parser.CurrentLineNumber}')
        (open_elements[-1].children if open_elements else roots).append(element)
        open_elements.append(element)

    def text(characters):
        if characters.strip():
            open_elements[-1].text += characters

    parser.StartElementHandler = start
    parser.EndElementHandler = lambda tag: open_elements.pop()
    parser.CharacterDataHandler = text
    try:
        with open(path, 'rb') as file:
            parser.ParseFile(file)
    except expat.ExpatError as error:
        faults.add(f'{shown}:{error.lineno}', expat.errors.messages[error.code])
        return None
    return roots[0]


def line_of(text, word, section=''):
    """The first line that holds the word, from where a section begins: for messages about data files."""
    at = text.find(word, max(text.find(section), 0))
    return text.count('\n', 0, at) + 1 if at >= 0 else 1


def read_json(path, shown, faults):
    """A file's text and its value, which is empty after a mistake."""
    with open(path, encoding='utf8') as file:
        text = file.read()
    try:
        return text, json.loads(text)
    except ValueError as error:
        faults.add(f'{shown}:{error.lineno}', error.msg)
        return text, {}
