#!/usr/bin/python3
"""Makes the game's fonts from those of Debian's packages: what the game writes, and nothing else.

    apt-get install python3-fonttools PACKAGES (see the table below)
    assets/fonts/make_fonts.py [FOLDER OF THE FONTS]

Run it again when a language gains characters. Each font gets a family name of its own: the game finds a font by its
file, and the licences reserve the names of some originals for unchanged fonts.
"""

import sys
from pathlib import Path

from fontTools.subset import Options, Subsetter
from fontTools.ttLib import TTFont

HERE = Path(__file__).parent
LATIN = [(0x20, 0x7E), (0xA0, 0x24F), (0x1E00, 0x1EFF), (0x2010, 0x2026), 0x20AC, 0x2122]
JOINERS = [0x20, (0x200B, 0x200F)]

# File, package, original, characters. "used" takes from a range only what the languages' sources hold.
FONTS = [
    ("arial.ttf", "fonts-quicksand", "Quicksand-Bold.ttf", LATIN),
    ("Marker Felt.ttf", "fonts-comic-neue", "ComicNeue-Bold.otf", LATIN),
    ("greek_russian.ttf", "fonts-comfortaa", "Comfortaa-Bold.ttf", [(0x370, 0x3FF), (0x400, 0x45F)]),
    ("burmese.ttf", "fonts-noto-core", "NotoSansMyanmar-SemiBold.ttf", [(0x1000, 0x109F)] + JOINERS),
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
    ("baybayin.ttf", "fonts-noto-core", "NotoSansTagalog-Regular.ttf", [(0x1700, 0x171F), (0x1735, 0x1736)] + JOINERS),
    ("hebrew.ttf", "fonts-noto-core", "NotoSansHebrew-Bold.ttf", [(0x590, 0x5FF), (0xFB1D, 0xFB4F)] + JOINERS),
    ("arabic.ttf", "fonts-noto-core", "NotoSansArabic-Bold.ttf", [(0x600, 0x65F), (0x660, 0x6D3)] + JOINERS),
    ("japanese.ttf", "fonts-motoya-l-maruberi", "MTLmr3m.ttf", [(0x3001, 0x30FF), ("used", 0x4E00, 0x9FFF)]),
    ("korean.ttf", "fonts-nanum", "NanumSquareRoundB.ttf", [(0x3131, 0x3163), ("used", 0x1100, 0x11FF),
                                                            ("used", 0xAC00, 0xD7A3)]),
]


def used_characters():
    languages = HERE.parent / "languages"
    files = [*languages.glob("*.txt"), *languages.glob("*.json")]
    return {ord(character) for file in files for character in file.read_text()}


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


def main():
    folder = Path(sys.argv[1] if len(sys.argv) > 1 else "/usr/share/fonts")
    used = used_characters()
    notices = ["Whom the fonts come from, and their licences. All are cut to what the game writes, and renamed.\n"]
    for file, package, original, ranges in FONTS:
        source = next(folder.rglob(original), None)
        if not source:
            sys.exit(f"{original} isn't in {folder}: install {package}")
        options = Options()
        options.layout_features = ["*"]
        options.hinting = False
        options.name_IDs = ["*"]
        font = TTFont(source)
        subsetter = Subsetter(options)
        subsetter.populate(unicodes=list(code_points(ranges, used)))
        subsetter.subset(font)
        rename(font, family_name(file))
        font.save(HERE / file)
        licence = "Apache License 2.0, APACHE.txt" if file == "japanese.ttf" else "SIL Open Font License 1.1, OFL.txt"
        notices.append(f"{file}\n  made from {original} of Debian's {package}\n  {font['name'].getDebugName(0)}\n  {licence}\n")
        print(f"{file}: {len(font.getBestCmap())} characters, {(HERE / file).stat().st_size // 1024} KB")
    (HERE / "NOTICES.txt").write_text("\n".join(notices))


main()
