using System.Numerics;

namespace Engine;

/// <summary>
/// Letters and the lines that they make in their room: smaller ones when they need it, larger ones when they could not
/// be read.
/// </summary>
sealed class FittedText(Letters letters)
{
    /// <summary>Still read on a phone, but no design: rather that than cut.</summary>
    const int Tiny = 20;

    /// <summary>How much narrower than their font letters may become before they would have to be too small.</summary>
    const float Narrowest = 0.6f,
        NarrowStep = 0.05f;

    /// <summary>What even the tallest letters fill of their size.</summary>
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
        if (!fits && Look.shortens)
            Shorten();
        else if (fits && Look.IsCentered && Lines.Count > 1)
            (Size, _) = _flow.Fill(Room.X, Lines, isEven: true);
    }

    /// <summary>To its room. False when nothing is small enough.</summary>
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
    /// Towards a size that can be read, also into the air that lies above a first line and below a last one.
    /// </summary>
    bool Grow()
    {
        float before = LetterSize;
        for (float size = ReadableSize; size > before; size = MathF.Ceiling(size) - 1)
        {
            float air = size * (Look.lineHeight - Ink);
            if (Fits(size, air))
                return true;
            if (!Fits(size, air, Narrowest))
                continue;
            for (float breadth = 1 - NarrowStep; breadth > Narrowest; breadth -= NarrowStep)
                if (Fits(size, air, breadth))
                    return true;
            return Fits(size, air, Narrowest);
        }
        return Fits(before);
    }

    /// <summary>Writes it in that size. False when it runs over, or a word had to be broken.</summary>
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
