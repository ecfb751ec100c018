"""Makes the app's font files in public/fonts from the static cuts of Space Grotesk.

    apt-get install python3-fonttools python3-brotli
    npm pack @expo-google-fonts/space-grotesk && tar xzf expo-google-fonts-space-grotesk-*.tgz
    /usr/bin/python3 scripts/fonts/make.py package public/fonts

"_Text" is the font as it comes, with one more space. "_Tabular" draws figures of equal width without being asked,
so that amounts in a column line up also where a feature cannot be switched on. It carries a
name of its own: iOS refuses a second font under a known name.

The phones take both as they are. A browser first takes the "_Latin" part of each, a sixth of its
size, and the whole only for letters beyond that: public/index.html tells which.
"""

import shutil
import sys
from pathlib import Path

from fontTools.subset import Options, Subsetter
from fontTools.ttLib import TTFont
from fontTools.ttLib.tables._g_l_y_f import Glyph

CUTS = ("400Regular", "500Medium", "600SemiBold")
FAMILY, POSTSCRIPT = "Space Grotesk", "SpaceGrotesk"

# Letters, figures and signs of Western Europe; punctuation, currencies and arrows.
LATIN = (*range(0x0000, 0x0100), *range(0x2000, 0x2C00))


def equal_width_figures(font: TTFont) -> dict[str, str]:
    """The glyph that the feature "tnum" puts in place of each figure."""
    table = font["GSUB"].table
    lookups = {
        index
        for record in table.FeatureList.FeatureRecord
        if record.FeatureTag == "tnum"
        for index in record.Feature.LookupListIndex
    }
    return {
        old: new
        for index in lookups
        for subtable in table.LookupList.Lookup[index].SubTable
        for old, new in subtable.mapping.items()
    }


def add_narrow_space(font: TTFont) -> None:
    """Russian amounts part their thousands with U+202F, which the font lacks: without it the
    browser's fallback draws a gap that can hardly be seen."""
    space = font.getBestCmap()[ord(" ")]
    width = round(font["hmtx"][space][0] * 0.75)
    name = "uni202F"
    font.setGlyphOrder([*font.getGlyphOrder(), name])
    font["glyf"][name] = Glyph()
    font["hmtx"][name] = (width, 0)
    for table in font["cmap"].tables:
        if table.isUnicode():
            table.cmap[0x202F] = name


def make_text(source: Path, target: Path) -> None:
    font = TTFont(source)
    add_narrow_space(font)
    font.save(target)


def make_tabular(source: Path, target: Path) -> None:
    font = TTFont(source)
    add_narrow_space(font)
    figures = equal_width_figures(font)
    for table in font["cmap"].tables:
        for code, glyph in table.cmap.items():
            table.cmap[code] = figures.get(glyph, glyph)
    for record in font["name"].names:
        text = str(record).replace(FAMILY, f"{FAMILY} Tabular")
        if record.nameID in (1, 3, 4, 6, 16):
            record.string = text.replace(f"{POSTSCRIPT}-", f"{POSTSCRIPT}Tabular-")

    widths = {font["hmtx"][font.getBestCmap()[ord(figure)]][0] for figure in "0123456789"}
    if len(widths) != 1:
        sys.exit(f"{source.name}: the figures still differ in width: {sorted(widths)}")
    font.save(target)


def make_latin(source: Path) -> None:
    font = TTFont(source)
    options = Options(flavor="woff2")
    options.layout_features.append("tnum")
    subsetter = Subsetter(options)
    subsetter.populate(unicodes=LATIN)
    subsetter.subset(font)
    font.flavor = "woff2"
    font.save(source.with_name(f"{source.stem}_Latin.woff2"))


def main(package: Path, out: Path) -> None:
    out.mkdir(parents=True, exist_ok=True)
    for cut in CUTS:
        source = package / cut / f"SpaceGrotesk_{cut}.ttf"
        text, tabular = (out / f"SpaceGrotesk_{cut}_{kind}.ttf" for kind in ("Text", "Tabular"))
        make_text(source, text)
        make_tabular(source, tabular)
        make_latin(text)
        make_latin(tabular)
    shutil.copyfile(package / "LICENSE_FONT", out / "LICENSE.txt")


main(Path(sys.argv[1]), Path(sys.argv[2]))
