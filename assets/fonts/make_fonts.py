#!/usr/bin/python3
"""Makes the game's fonts: from those of packages what the game writes and nothing else, and from the letters' strokes.

    apt-get install python3-fonttools python3-shapely PACKAGES (see the table below)
    npm install --prefix build/fonts @fontsource/m-plus-rounded-1c
    cmake --build build/play --target letter_points
    assets/fonts/make_fonts.py /usr/share/fonts build/fonts

Run it again when a language gains characters or a stroke of a cursive letter changes. Each font gets a family name of
its own: the game finds a font by its file, and the licences reserve the names of some originals for unchanged fonts.
"""

import subprocess
import sys
from io import BytesIO
from pathlib import Path
from statistics import median

import stroke_font
from fontTools.merge import Merger
from fontTools.pens.boundsPen import BoundsPen
from fontTools.subset import Options, Subsetter
from fontTools.ttLib import TTFont

HERE = Path(__file__).resolve().parent
LETTER_POINTS = HERE.parents[1] / "build/play/letters/letter_points"
LATIN = [(0x20, 0x7E), (0xA0, 0x24F), (0x1E00, 0x1EFF), (0x2010, 0x2026), 0x20AC, 0x2122]
JOINERS = [0x20, (0x200B, 0x200F)]
ROUND = "@fontsource/m-plus-rounded-1c"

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

# File, alphabet, writing system, and the language whose letters the font holds: those whose keys begin so.
DRAWN_FONTS = [
    ("cursive.ttf", stroke_font.LATIN, "english", "en", "c_"),
    ("hebrew_cursive.ttf", stroke_font.HEBREW, "hebrew", "he", "he_cur_"),
    ("baybayin.ttf", stroke_font.BAYBAYIN, "baybayin", "baybayin", ""),
]


def used_characters():
    languages = HERE.parent / "languages"
    files = [*languages.glob("*.txt"), *languages.glob("*.json")]
    return {ord(character) for file in files for character in file.read_text()}


def letters_of(language="*"):
    """Each letter that languages teach and that is a single character, with its key."""
    for file in (HERE.parent / "languages").glob(language + ".txt"):
        for line in file.read_text().splitlines():
            letter, *fields = line.split("\t")
            if len(letter) == 1 and len(fields) >= 3:
                yield ord(letter), fields[0]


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


def centre(font, letters):
    """Moves the line so that most letters stand in its middle with their ink."""
    glyphs, names, middles = font.getGlyphSet(), font.getBestCmap(), []
    for letter in letters & names.keys():
        pen = BoundsPen(glyphs)
        glyphs[names[letter]].draw(pen)
        middles.append((pen.bounds[1] + pen.bounds[3]) / 2)
    line = font["hhea"]
    shift = round(median(middles) - (line.ascent + line.descent) / 2)
    line.ascent += shift
    line.descent += shift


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


def strokes_by_key(writing_system):
    strokes = {}
    lines = subprocess.run([LETTER_POINTS, writing_system], check=True, capture_output=True, text=True).stdout
    for line in lines.splitlines():
        key, points = line.split("\t")
        strokes.setdefault(key, []).append([tuple(map(float, point.split(","))) for point in points.split()])
    return strokes


def main():
    folders = [Path(folder) for folder in sys.argv[1:] or ["/usr/share/fonts"]]
    used = used_characters()
    letters = {letter for letter, _ in letters_of()}
    notices = ["Whom the fonts come from, and their licences. All are cut to what the game writes, and renamed.\n"]

    def save(font, file, origin):
        if file not in FAMILIES:  # whose place the screens are made for
            centre(font, letters)
        rename(font, family_name(file))
        font.save(HERE / file)
        notices.append(f"{file}\n  {origin}\n")
        print(f"{file}: {len(font.getBestCmap())} characters, {(HERE / file).stat().st_size // 1024} KB")

    for file, package, originals, ranges in FONTS:
        characters = list(code_points(ranges, used))
        fonts = []
        for original in originals.split():
            source = next((path for folder in folders for path in folder.rglob(original)), None)
            if not source:
                sys.exit(f"{original} is in none of the folders: install {package}")
            fonts.append(cut(source, characters))
        font = merge(fonts) if len(fonts) > 1 else fonts[0]
        registry = "npm" if package == ROUND else "Debian"
        save(font, file, f"made from {' and '.join(originals.split())} of {registry}'s {package}\n"
                         f"  {font['name'].getDebugName(0)}\n  SIL Open Font License 1.1, OFL.txt")

    for file, alphabet, writing_system, language, prefix in DRAWN_FONTS:
        strokes = strokes_by_key(writing_system)
        drawn = {letter: (key, strokes[key]) for letter, key in letters_of(language) if key.startswith(prefix)}
        save(stroke_font.make(drawn, alphabet), file, "drawn by stroke_font.py along the game's own letters")
    (HERE / "NOTICES.txt").write_text("\n".join(notices))


main()
