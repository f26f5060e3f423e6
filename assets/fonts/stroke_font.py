"""Makes fonts whose letters are the strokes that the child traces, drawn with a round pen."""

from fontTools.feaLib.builder import addOpenTypeFeaturesFromString
from fontTools.fontBuilder import FontBuilder
from fontTools.pens.ttGlyphPen import TTGlyphPen
from shapely.affinity import affine_transform
from shapely.geometry import LineString, Point
from shapely.geometry.polygon import orient
from shapely.ops import unary_union

PEN = 120  # thousandths of the font's size, as wide as the stems of arial.ttf
MARGIN = 40  # beside a letter
COARSENESS = 0.6  # how far an outline's straight pieces may stray from the curve

# Strokes fill the frame in which they are traced. On a ruled line letters differ in height, and some hang below it.
# For each alphabet: where the line runs in the frame, and the size of a letter unit; then the letters that differ.
LATIN = {"line": 100, "size": 4.6, "c_g": {"line": 198}, "c_q": {"line": 198}}
HEBREW = {"line": 15, "size": 3}
HEBREW |= {"he_cur_" + letter: {"size": 4.2} for letter in "לףץ"}  # rise above the others
HEBREW |= {"he_cur_" + letter: {"line": 102, "size": 4.2} for letter in "ךןק"}  # hang below the line
BAYBAYIN = {"line": 15, "size": 2.5, "ᜑ": {"line": -35, "size": 1.8}, "ᜅ": {"line": -10, "size": 2.1}}

# Baybayin's vowel signs and its sign for no vowel, which stand above or below a letter.
SIGNS = {0x1712: [[(0, 870)]], 0x1713: [[(0, -200)]], 0x1714: [[(-120, -270), (120, -270)], [(0, -390), (0, -150)]]}


def outline(strokes):
    """The area that the pen covers. A dot is a little wider than a line."""
    return unary_union([LineString(stroke).buffer(PEN / 2) if len(stroke) > 1 else Point(stroke[0]).buffer(PEN * 0.6)
                        for stroke in strokes]).simplify(COARSENESS)


def place(strokes, key, alphabet):
    rule = alphabet | alphabet.get(key, {})
    return [[(x * rule["size"], (y - rule["line"]) * rule["size"]) for x, y in stroke] for stroke in strokes]


def glyph_of(shape):
    pen = TTGlyphPen(None)
    for part in getattr(shape, "geoms", [shape]):
        part = orient(part, -1)
        for ring in [part.exterior, *part.interiors]:
            points = [(round(x), round(y)) for x, y in ring.coords[:-1]]
            pen.moveTo(points[0])
            for point in points[1:]:
                pen.lineTo(point)
            pen.closePath()
    return pen.glyph()


def make(letters, alphabet):
    """`letters` gives each character's key and strokes."""
    glyphs, widths, names = {".notdef": TTGlyphPen(None).glyph()}, {".notdef": 500}, {}
    for character, (key, strokes) in sorted(letters.items()):
        shape = outline(place(strokes, key, alphabet))
        left, _, right, _ = shape.bounds
        names[character] = name = f"u{character:X}"
        glyphs[name] = glyph_of(affine_transform(shape, [1, 0, 0, 1, MARGIN - left, 0]))
        widths[name] = round(right - left + 2 * MARGIN)
    features = ""
    if alphabet is BAYBAYIN:
        bases = "".join(f"pos base {name} <anchor {widths[name] // 2} 0> mark @SIGNS;" for name in names.values())
        for character, strokes in SIGNS.items():
            names[character] = name = f"u{character:X}"
            glyphs[name], widths[name] = glyph_of(outline(strokes)), 0
            features += f"markClass {name} <anchor 0 0> @SIGNS;"
        features += f"feature mark {{ {bases} }} mark;"

    builder = FontBuilder(1000)
    builder.font.recalcTimestamp = False
    builder.updateHead(created=0, modified=0)
    builder.setupGlyphOrder(list(glyphs))
    builder.setupCharacterMap(names)
    builder.setupGlyf(glyphs)
    builder.setupHorizontalMetrics({name: (width, glyphs[name].xMin if glyphs[name].numberOfContours else 0)
                                    for name, width in widths.items()})
    builder.setupHorizontalHeader(ascent=1000, descent=-250)
    builder.setupNameTable({"copyright": "Made from this game's own letters"})
    builder.setupOS2()
    builder.setupPost()
    if features:
        addOpenTypeFeaturesFromString(builder.font, features)
    return builder.font
