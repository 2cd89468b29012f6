"""The configuration tables and the texts: every id and picture that they refer to must exist."""
import os
import re

from reader import line_of, read_json

# Table, column, and the table whose ids the column holds. "@0" and "@1" mean that part of each pair; "text" is a text
# in every language.
REFERENCES = [
    ('01_Prop', 'Des', 'text'),
    ('01_Prop', 'Cost@0', '00_All'),
    ('01_1_Propfragment', 'Prop', '01_Prop'),
    ('01_2_PropRate', 'propsID', '00_All'),
    ('02_1_SegmentRewrad', 'reward@0', '00_All'),
    ('02_Segment', 'name', 'text'),
    ('02_Segment', 'otherRewards@0', '00_All'),
    ('02_Segment', 'PropRate', '01_2_PropRate'),
    ('03_Sigin', 'award@0', '00_All'),
    ('04_Store', 'Cost@0', '00_All'),
    ('04_Store', 'goods@0', '00_All'),
    ('05_SpinReward', 'reward@0', '00_All'),
    ('06_Gift', 'reward@0', '00_All'),
    ('07_1_AvatarParts', 'ID', '00_All'),
    ('07_1_AvatarParts', 'SlotsBoy', '07_2_AvatarSlots'),
    ('07_1_AvatarParts', 'SlotsGirl', '07_2_AvatarSlots'),
    ('07_Avatar', 'ID', '00_All'),
    ('11_MatchTxt', 'TxtID', 'text'),
    ('12_Guide', 'tipsID', 'text'),
    ('12_Guide', 'rewrad@0', '00_All'),
    ('13_SeasonReward', 'Rewards@1', '06_Gift'),
    ('15_1_mapfragment', 'mapID', '15_map'),
    ('15_1_mapfragment', 'ID', '00_All'),
    ('15_map', 'fragments', '15_1_mapfragment'),
    ('15_map', 'Des', 'text'),
    ('16_AdsReward', 'tipsID', 'text'),
    ('16_AdsReward', 'Rewards@0', '00_All'),
]


def held_ids(value, column):
    """The ids in a column: one, a list, or one part of each pair."""
    if '@' in column:
        part = int(column[-1])
        return [pair['value'][part] for pair in value]
    return value if isinstance(value, list) else [value]


class Texts:
    def __init__(self, folder, faults):
        self.faults = faults
        self.languages = {}
        for file in sorted(os.listdir(folder)):
            if file.endswith('.json'):
                _, rows = read_json(os.path.join(folder, file), f'assets/texts/{file}', faults)
                self.languages[file[:-5]] = {row['id'] for row in rows}

    def need(self, text, where):
        missing = [language for language, ids in self.languages.items() if text not in ids]
        if missing:
            self.faults.add(where, f'text {text} is missing in {", ".join(missing)}')

    def check_screen(self, screen):
        for element in screen.walk():
            label = re.fullmatch(r'Text_(\d+)', element.get('name', ''))
            if label:
                self.need(int(label.group(1)), element.where)


class Tables:
    def __init__(self, folder, faults):
        self.faults = faults
        self.rows, self.sources = {}, {}
        for file in sorted(os.listdir(folder)):
            if file.endswith('.txt'):
                name = file[:-4]
                text, data = read_json(os.path.join(folder, file), f'assets/tables/{file}', faults)
                self.sources[name] = text
                self.rows[name] = {}
                for row in data.get('value', []):
                    if row['ID'] in self.rows[name]:
                        faults.add(self.place(name, row['ID']), f'id {row["ID"]} is used twice')
                    self.rows[name][row['ID']] = row

    def place(self, table, row):
        return f'assets/tables/{table}.txt:{line_of(self.sources[table], f"{chr(34)}ID{chr(34)}: {row},")}'

    def check(self, texts, icons, clips):
        for table, column, target in REFERENCES:
            for row_id, row in self.rows[table].items():
                for held in held_ids(row.get(column.split('@')[0], []), column):
                    if target == 'text' and held:
                        texts.need(held, self.place(table, row_id))
                    elif target != 'text' and held not in self.rows[target]:
                        self.faults.add(self.place(table, row_id), f'{column}: {target} has no row {held}')
        for table, rows in self.rows.items():
            for row_id, row in rows.items():
                if row.get('Icon') and row['Icon'] not in icons:
                    self.faults.add(self.place(table, row_id), f'assets/icons.json has no picture {row["Icon"]}')
        for row_id, row in self.rows['08_Sound'].items():
            if row['Name'] not in clips:
                self.faults.add(self.place('08_Sound', row_id), f'there is no sound {row["Name"]}')
