using System.Collections.Concurrent;

namespace Engine;

/// <summary>Font files in the order in which they are asked for a letter.</summary>
sealed class Font(FontFile[] files)
{
    readonly ConcurrentDictionary<int, Glyph> _glyphs = [];

    public float Middle
    {
        get
        {
            Find('H'); // Only a file that was read knows it.
            return files[0].Middle;
        }
    }

    /// <summary>A letter that no file has becomes the empty box of the first.</summary>
    public Glyph Find(int rune)
    {
        if (_glyphs.TryGetValue(rune, out Glyph known))
            return known;
        Glyph? found = null;
        for (int i = 0; i < files.Length && found is null; i++)
            found = files[i].Find(rune) is { } glyph ? glyph with { Drop = files[0].Foot - files[i].Foot } : null;
        return _glyphs[rune] = found ?? new Glyph(files[0], 0, 0.6f);
    }
}
