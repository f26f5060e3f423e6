#!/usr/bin/python3
"""Makes the fonts that lie here from those of packages: what the game writes, and nothing else.

    apt-get install python3-fonttools fonts-quicksand fonts-comic-neue fonts-noto-core fonts-noto-extra fonts-nanum-extra
    npm install --prefix build/fonts @fontsource/m-plus-rounded-1c
    assets/fonts/make_fonts.py /usr/share/fonts build/fonts

Run it again when a language gains characters: it leaves fonts alone that have all they need. Each font gets a family
name of its own: the game finds a font by its file, and the licences reserve the names of some originals for unchanged
fonts. The fonts that are drawn along the letters' strokes are made by the build.
"""

import sys
from io import BytesIO
from pathlib import Path
from statistics import median

from fontTools.merge import Merger
from fontTools.pens.boundsPen import BoundsPen
from fontTools.subset import Options, Subsetter
from fontTools.ttLib import TTFont

HERE = Path(__file__).resolve().parent
LATIN = [(0x20, 0x7E), (0xA0, 0x24F), (0x1E00, 0x1EFF), (0x2010, 0x2026), 0x20AC, 0x2122]
JOINERS = [0x20, (0x200B, 0x200F)]
ROUND = "@fontsource/m-plus-rounded-1c"
LINE_HEIGHT = 1.25  # font sizes, as in arial.ttf

# File, package, originals, characters. "used" takes from a range only what the languages' sources hold.
FONTS = [
    ("arial.ttf", "fonts-quicksand", "Quicksand-Bold.ttf", LATIN),
    ("Marker Felt.ttf", "fonts-comic-neue", "ComicNeue-Bold.otf", LATIN),
    ("greek_russian.ttf", ROUND, "m-plus-rounded-1c-greek-700-normal.woff m-plus-rounded-1c-cyrillic-700-normal.woff",
     [(0x370, 0x3FF), (0x400, 0x45F)]),
    ("burmese.ttf", "fonts-noto-extra", "NotoSansMyanmar-SemiBold.ttf", [(0x1000, 0x109F)] + JOINERS),
    ("tamil.ttf", "fonts-noto-core", "NotoSansTamil-Bold.ttf", [(0xB80, 0xBFF)] + JOINERS),
    ("hindi.ttf", "fonts-noto-core", "NotoSansDevanagari-Bold.ttf", [(0x900, 0x97F)] + JOINERS),
    ("bangla.ttf", "fonts-noto-core", "NotoSansBengali-Bold.ttf", [(0x980, 0x9FF)] + JOINERS),
    ("punjabi.ttf", "fonts-noto-core", "NotoSansGurmukhi-Bold.ttf", [(0xA00, 0xA7F)] + JOINERS),
    ("gujarati.ttf", "fonts-noto-core", "NotoSansGujarati-Bold.ttf", [(0xA80, 0xAFF)] + JOINERS),
    ("telugu.ttf", "fonts-noto-core", "NotoSansTelugu-Bold.ttf", [(0xC00, 0xC7F)] + JOINERS),
    ("kannada.ttf", "fonts-noto-core", "NotoSansKannada-Bold.ttf", [(0xC80, 0xCFF)] + JOINERS),
    ("malayalam.ttf", "fonts-noto-core", "NotoSansMalayalam-Bold.ttf", [(0xD00, 0xD7F)] + JOINERS),
    ("sinhala.ttf", "fonts-noto-core", "NotoSansSinhala-Bold.ttf", [(0xD80, 0xDFF)] + JOINERS),
    ("thai.ttf", "fonts-noto-core", "NotoLoopedThai-Bold.ttf", [(0xE00, 0xE7F), 0x25CC] + JOINERS),
    ("tibetan.ttf", "fonts-noto-core", "NotoSerifTibetan-Bold.ttf", [(0xF00, 0xFFF)] + JOINERS),
    ("amharic.ttf", "fonts-noto-core", "NotoSansEthiopic-Bold.ttf", [(0x1200, 0x137F)]),
    ("hebrew.ttf", "fonts-noto-core", "NotoSansHebrew-Bold.ttf", [(0x590, 0x5FF), (0xFB1D, 0xFB4F)] + JOINERS),
    ("arabic.ttf", "fonts-noto-core", "NotoSansArabic-Bold.ttf", [(0x600, 0x65F), (0x660, 0x6D3)] + JOINERS),
    ("japanese.ttf", ROUND, "m-plus-rounded-1c-japanese-700-normal.woff", [(0x3001, 0x30FF), ("used", 0x4E00, 0x9FFF)]),
    ("korean.ttf", "fonts-nanum-extra", "NanumSquareRoundEB.ttf",
     [(0x3131, 0x3163), ("used", 0x1100, 0x11FF), ("used", 0xAC00, 0xD7A3)]),
]

def used_characters():
    languages = HERE.parent / "languages"
    files = [*languages.glob("*.txt"), *languages.glob("*.json")]
    return {ord(character) for file in files for character in file.read_text()}


def taught_letters():
    """Those that are single characters."""
    for file in (HERE.parent / "languages").glob("*.txt"):
        for line in file.read_text().splitlines():
            letter, *fields = line.split("\t")
            if len(letter) == 1 and len(fields) >= 3:
                yield ord(letter)


def code_points(ranges, used):
    for item in ranges:
        if isinstance(item, int):
            yield item
        elif item[0] == "used":
            yield from (point for point in used if item[1] <= point <= item[2])
        else:
            yield from range(item[0], item[1] + 1)


FAMILIES = {"arial.ttf": "Tracing Round", "Marker Felt.ttf": "Tracing Marker"}


def family_name(file):
    return FAMILIES.get(file, "Tracing " + Path(file).stem.replace("_", " ").title())


def rename(font, family):
    """Keeps who made the font and its licence, and names everything else anew."""
    names = font["name"]
    names.names = [record for record in names.names if record.nameID in (0, 13, 14) and record.platformID == 3]
    for name_id, text in {1: family, 2: "Regular", 3: family, 4: family, 6: family.replace(" ", "")}.items():
        names.setName(text, name_id, 3, 1, 0x409)
    font["OS/2"].usWeightClass = 400
    font["OS/2"].fsSelection = 0x40  # regular
    font["head"].macStyle = 0
    if "CFF " in font:
        font["CFF "].cff.fontNames = [family.replace(" ", "")]


def set_line(font, letters):
    """Makes lines of text equally high in all scripts, and puts the ink of most letters in their middle."""
    glyphs, names, middles = font.getGlyphSet(), font.getBestCmap(), []
    for letter in letters & names.keys():
        pen = BoundsPen(glyphs)
        glyphs[names[letter]].draw(pen)
        middles.append((pen.bounds[1] + pen.bounds[3]) / 2)
    height = round(font["head"].unitsPerEm * LINE_HEIGHT)
    line = font["hhea"]
    line.ascent = round(median(middles) + height / 2)
    line.descent = line.ascent - height
    line.lineGap = 0


def looks_like(font, other):
    """Whether two fonts have the same characters, of the same version, in lines of the same height."""
    return all(of(font) == of(other) for of in (
        lambda font: font.getBestCmap().keys(),
        lambda font: (font["name"].getDebugName(0), font["name"].getDebugName(1), round(font["head"].fontRevision, 3)),
        lambda font: (font["hhea"].ascent, font["hhea"].descent, font["hhea"].lineGap)))


def cut(source, characters):
    options = Options()
    options.layout_features = ["*"]
    options.hinting = False
    options.name_IDs = ["*"]
    font = TTFont(source, recalcTimestamp=False)
    subsetter = Subsetter(options)
    subsetter.populate(unicodes=characters)
    subsetter.subset(font)
    font.flavor = None
    return font


def merge(fonts):
    """Letters that stand alone need none of the tables that can't be merged."""
    files = []
    for font in fonts:
        for table in {"GDEF", "GPOS", "GSUB", "gasp", "vhea", "vmtx"} & set(font.keys()):
            del font[table]
        files.append(BytesIO())
        font.save(files[-1])
    merged = Merger().merge(files)
    merged["head"].created = merged["head"].modified = fonts[0]["head"].modified
    merged.recalcTimestamp = False
    return merged


def main():
    folders = [Path(folder) for folder in sys.argv[1:] or ["/usr/share/fonts"]]
    used = used_characters()
    letters = set(taught_letters())
    notices = ["Whom the fonts come from, and their licences. All are cut to what the game writes, and renamed.\n"]
    for file, package, originals, ranges in FONTS:
        characters = list(code_points(ranges, used))
        fonts = []
        for original in originals.split():
            source = next((path for folder in folders for path in folder.rglob(original)), None)
            if not source:
                sys.exit(f"{original} is in none of the folders: install {package}")
            fonts.append(cut(source, characters))
        font = merge(fonts) if len(fonts) > 1 else fonts[0]
        if file not in FAMILIES:  # whose place the screens are made for
            set_line(font, letters)
        rename(font, family_name(file))
        registry = "npm" if package == ROUND else "Debian"
        notices.append(f"{file}\n  made from {' and '.join(originals.split())} of {registry}'s {package}\n"
                       f"  {font['name'].getDebugName(0)}\n  SIL Open Font License 1.1, OFL.txt\n")
        if not (HERE / file).exists() or not looks_like(font, TTFont(HERE / file)):
            font.save(HERE / file)
            print(f"{file}: {len(font.getBestCmap())} characters, {(HERE / file).stat().st_size // 1024} KB")
    (HERE / "NOTICES.txt").write_text("\n".join(notices))


main()
