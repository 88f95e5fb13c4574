using System.Numerics;

namespace Engine;

/// <summary>
/// The letters of a text, broken into lines in their room. They shrink when they don't fit, and grow when they would be
/// too small to read.
/// </summary>
sealed class FittedText(Letters letters)
{
    /// <summary>
    /// The smallest size that can still be read on a phone. It looks poor, but better than a text that is cut off.
    /// </summary>
    const int Tiny = 20;

    /// <summary>
    /// How far letters may be narrowed, as a share of their usual width, before a smaller size is tried.
    /// </summary>
    const float Narrowest = 0.6f,
        NarrowStep = 0.05f;

    /// <summary>The share of their size that even the tallest letters fill.</summary>
    const float Ink = 0.9f;

    const float Rounding = TextFlow.Rounding;

    static readonly TextLook _plain = new();

    TextFlow _flow;

    public List<TextLetter> Letters { get; } = [];
    public TextLook Look { get; set; } = _plain;

    /// <inheritdoc cref="TextBlock.Room"/>
    public Vector2 Room { get; set; } = new(float.PositiveInfinity);

    /// <inheritdoc cref="TextBlock.ReadableSize"/>
    public float ReadableSize { get; set; }

    public List<TextLine> Lines { get; } = [];

    /// <summary>How much of its room the text fills.</summary>
    public Vector2 Size { get; private set; }
    public float LetterSize => _flow.Size;
    public Vector2 Scale => _flow.Scale;
    public bool BreaksWord { get; private set; }

    /// <summary>What stands at the end of a line that is cut.</summary>
    public Glyph Dots => letters.Find(Look.font).Find('…');

    /// <summary>Makes the lines, after anything above has changed.</summary>
    public void Fit()
    {
        bool fits = Shrink();
        if (LetterSize < ReadableSize)
            fits = Grow();
        if (!fits && Look is { leastSize: > 0, shortens: false })
            fits = Narrow(LetterSize) || Fits(LetterSize);
        if (!fits && Look.shortens)
            Shorten();
        else if (fits && Look.IsCentered && Lines.Count > 1)
            (Size, _) = _flow.Fill(Room.X, Lines, isEven: true);
    }

    /// <summary>Makes the letters small enough for their room. False when even the smallest don't fit.</summary>
    bool Shrink()
    {
        if (Fits(Look.size))
            return true;
        if (Look.leastSize <= 0)
            return false;
        // Whole sizes only, or a text that changes a little would flicker between many.
        int least = (int)MathF.Ceiling(Look.leastSize),
            most = (int)MathF.Ceiling(Look.size) - 1;
        while (least < most)
        {
            int middle = (least + most + 1) / 2;
            if (Fits(middle))
                least = middle;
            else
                most = middle - 1;
        }
        bool fits = Fits(least);
        // Some languages take a third more room than Korean and English, for which the screens were made.
        while (!fits && !Look.shortens && least > Tiny)
            fits = Fits(--least);
        return fits;
    }

    /// <summary>
    /// Makes the letters larger, up to a size that can be read. For that they may also use the empty space above the
    /// first line and below the last one.
    /// </summary>
    bool Grow()
    {
        float before = LetterSize;
        for (float size = ReadableSize; size > before; size = MathF.Ceiling(size) - 1)
        {
            float air = size * (Look.lineHeight - Ink);
            if (Fits(size, air) || Narrow(size, air))
                return true;
        }
        return Fits(before);
    }

    /// <summary>
    /// Makes the letters of this size as narrow as they must be. False when not even the narrowest fit.
    /// </summary>
    bool Narrow(float size, float air = 0)
    {
        if (!Fits(size, air, Narrowest))
            return false;
        for (float breadth = 1 - NarrowStep; breadth > Narrowest; breadth -= NarrowStep)
            if (Fits(size, air, breadth))
                return true;
        return Fits(size, air, Narrowest);
    }

    /// <summary>
    /// Breaks the text into lines at this size. False when they need more than the room, or a word had to be broken.
    /// </summary>
    bool Fits(float size, float air = 0, float breadth = 1)
    {
        _flow = new TextFlow(Letters, Look, size, breadth);
        (Size, BreaksWord) = _flow.Fill(Room.X, Lines);
        return !BreaksWord && Size.X <= Room.X + Rounding && Size.Y - air <= Room.Y + Rounding;
    }

    /// <summary>Leaves out what doesn't fit, with dots in its place.</summary>
    void Shorten()
    {
        float height = 0;
        int whole = 0;
        while (whole < Lines.Count && (whole == 0 || height + Lines[whole].Height <= Room.Y + Rounding))
            height += Lines[whole++].Height;
        bool lacksLines = whole < Lines.Count;
        Lines.RemoveRange(whole, Lines.Count - whole);
        float width = 0;
        for (int i = 0; i < whole; i++)
        {
            bool isBeforeLost = lacksLines && i == whole - 1;
            if (isBeforeLost || Lines[i].Width > Room.X + Rounding)
                Lines[i] = Cut(Lines[i]);
            width = Math.Max(width, Lines[i].Width);
        }
        Size = new(width, height);
    }

    TextLine Cut(TextLine line)
    {
        float dots = Dots.Advance * Look.size * Scale.X;
        while (line.End > line.Start && line.Width + dots > Room.X)
            line = _flow.Line(line.Start, line.End - 1);
        return line with { Width = line.Width + dots, IsCut = true };
    }
}
