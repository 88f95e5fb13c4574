using System.Collections.Concurrent;
using SkiaSharp;

namespace Engine;

/// <summary>
/// One font file, read when its first letter is needed; several games may share it. Widths are shares of the letter
/// size, so a text is as wide in every window.
/// </summary>
sealed class FontFile(string file)
{
    const float Em = 1000;
    const int ZeroWidthSpace = 0x200B;

    readonly ConcurrentDictionary<int, Glyph?> _glyphs = [];
    readonly Lock _gate = new();
    SKFont? _measure;

    /// <summary>Half the height of a capital letter: where the eye sees the middle of a line.</summary>
    public float Middle { get; private set; }

    /// <summary>How far a capital letter stands below the line.</summary>
    public float Foot { get; private set; }

    public string Name => Path.GetFileName(file);
    public bool IsLoaded => _measure is not null;

    public Glyph? Find(int rune)
    {
        if (_glyphs.TryGetValue(rune, out Glyph? glyph))
            return glyph;
        lock (_gate)
            return _glyphs[rune] = Look(rune);
    }

    /// <summary>Null for a letter that its font holds only as pixels.</summary>
    public SKPath? Shape(ushort glyph, float pixels, bool bold)
    {
        lock (_gate)
        {
            using var font = new SKFont(Measure.Typeface, pixels) { Hinting = SKFontHinting.Slight, Embolden = bold };
            return font.GetGlyphPath(glyph);
        }
    }

    SKFont Measure => _measure ??= Load();

    SKFont Load()
    {
        SKTypeface typeface = SKTypeface.FromFile(file)
            ?? throw new FileNotFoundException("No font could be read from " + file);
        var font = new SKFont(typeface, Em) { Hinting = SKFontHinting.None, LinearMetrics = true };
        Middle = font.Metrics.CapHeight / Em / 2;
        if (font.ContainsGlyph('H'))
        {
            Span<SKRect> shape = stackalloc SKRect[1];
            font.GetGlyphWidths([font.GetGlyph('H')], [], shape);
            Foot = shape[0].Bottom / Em;
        }
        return font;
    }

    Glyph? Look(int rune)
    {
        // This sign only says where a word may go on in the next line, and no font has a shape for it.
        if (rune == ZeroWidthSpace)
            return new Glyph(this, Measure.GetGlyph(' '), 0);
        ushort glyph = Measure.GetGlyph(rune);
        if (glyph == 0)
            return null;
        Span<float> advance = stackalloc float[1];
        Span<SKRect> shape = stackalloc SKRect[1];
        Measure.GetGlyphWidths([glyph], advance, shape);
        // Korean fonts hold thousands of empty shapes for syllables that they claim to have.
        return shape[0].IsEmpty && !IsBlank(rune) ? null : new Glyph(this, glyph, advance[0] / Em);
    }

    static bool IsBlank(int rune) => rune < char.MaxValue && char.IsWhiteSpace((char)rune);
}

/// <param name="Drop">
/// How much lower it stands than in its own font, so that all letters of a text stand on one line.
/// </param>
readonly record struct Glyph(FontFile File, ushort Number, float Advance, float Drop = 0);
