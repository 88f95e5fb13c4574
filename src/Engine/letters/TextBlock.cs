using System.Numerics;
using System.Text;

namespace Engine;

/// <summary>
/// One text in its room. Its marks are read when the text changes, its lines are made when it gets another room, and
/// its sprites when the window has changed; otherwise they are copied into the drawing list. Sizes are the same in
/// every window and without one, but for letters that would be too small to read.
/// </summary>
public sealed class TextBlock(Letters letters)
{
    const int MostDigits = 11;

    readonly MarkReader _reader = new(letters);
    readonly FittedText _fitted = new(letters);
    readonly List<TextLine> _tried = [];
    TextSprites? _sprites;

    ReadOnlyMemory<char> _text;
    char[]? _digits;
    int _edition = -1;

    // Whether letters, lines and sprites are up to date. Each of them is made from the one before.
    bool _isRead,
        _isFitted,
        _isDrawn;
    (float Width, Vector2 Size)? _preferred;

    public string Text
    {
        get => _text.ToString();
        set
        {
            if (_text.Span.SequenceEqual(value))
                return;
            _text = value.AsMemory();
            _isRead = false;
        }
    }

    /// <summary>Shows a number, without making a new string for it.</summary>
    public void Write(int number)
    {
        _digits ??= new char[MostDigits];
        number.TryFormat(_digits, out int length);
        (_text, _isRead) = (_digits.AsMemory(0, length), false);
    }

    /// <summary>Marks are shown as they are written.</summary>
    public bool IsPlain
    {
        get;
        set
        {
            _isRead &= field == value;
            field = value;
        }
    }

    public TextLook Look
    {
        get => _fitted.Look;
        set
        {
            _isRead &= _fitted.Look == value;
            _fitted.Look = value;
        }
    }

    /// <summary>Width and height that it may fill; infinite unless set.</summary>
    public Vector2 Room
    {
        get => _fitted.Room;
        set
        {
            _isFitted &= _fitted.Room == value;
            _fitted.Room = value;
        }
    }

    /// <summary>
    /// Letters grow up to this size where their room allows it, and become narrower for it, since smaller ones can't be
    /// read in that window; 0 = never.
    /// </summary>
    public float ReadableSize
    {
        get => _fitted.ReadableSize;
        set
        {
            if (_fitted.ReadableSize == value)
                return;
            _fitted.ReadableSize = value;
            (_isFitted, _preferred) = (false, null);
        }
    }

    /// <summary>Letters that a typewriter has to show, blanks included and marks not.</summary>
    public int LetterCount => Read().Letters.Count;

    /// <summary>How much of its room the text fills.</summary>
    public Vector2 Size => Fit().Size;

    /// <summary>How many pixels of the present window a canvas unit has.</summary>
    internal float PixelsPerUnit => letters.PixelsPerUnit;

    /// <summary>The letter size that automatic sizing chose.</summary>
    public float LetterSize => Fit().LetterSize;

    public bool IsShortened => Fit().Lines.Exists(line => line.IsCut);

    /// <summary>A word is wider than the room, so it goes on in the next line.</summary>
    public bool BreaksWord => Fit().BreaksWord;

    /// <summary>What a player reads, line by line, without marks.</summary>
    public string ShownText => string.Join('\n', Fit().Lines.Select(Shown));

    /// <summary>The size that the text would like to have if it may be this wide at most.</summary>
    public Vector2 Preferred(float mostWidth = float.PositiveInfinity)
    {
        List<TextLetter> written = Read().Letters;
        if (_preferred is { } known && known.Width == mostWidth)
            return known.Size;
        var flow = new TextFlow(written, Look, Math.Max(Look.size, ReadableSize));
        (Vector2 size, _) = flow.Fill(mostWidth, _tried, Look.IsCentered);
        _preferred = (mostWidth, size);
        return size;
    }

    /// <summary>
    /// How wide the text is up to that place in it, blanks included, as long as it stands in one line.
    /// </summary>
    public float WidthUpTo(int place)
    {
        float width = 0;
        foreach (TextLetter letter in Fit().Letters)
        {
            if (letter.At >= place)
                break;
            width += letter.Width(_fitted.Scale);
        }
        return width;
    }

    /// <param name="place">From the room, with its upper left corner at 0 and y downwards, to the drawing list.</param>
    public void Draw(SpriteList into, in Matrix3x2 place, Color tint, LetterMotion? motion = null)
    {
        Fit();
        _sprites ??= new TextSprites(letters, _fitted);
        if (!_isDrawn || _sprites.AreStale)
            _sprites.Make();
        _isDrawn = true;
        _sprites.Draw(into, place, tint, motion);
    }

    string Shown(TextLine line)
    {
        var shown = new StringBuilder();
        for (int i = line.Start; i < line.End; i++)
            shown.Append(char.ConvertFromUtf32(_fitted.Letters[i].Rune));
        return shown.Append(line.IsCut ? "…" : "").ToString();
    }

    /// <summary>Brings the letters up to date with text, marks and language.</summary>
    FittedText Read()
    {
        if (_isRead && _edition == letters.Edition)
            return _fitted;
        _reader.Read(_text.Span, Look, IsPlain, _fitted.Letters);
        _isRead = true;
        _edition = letters.Edition;
        _isFitted = false;
        _preferred = null;
        return _fitted;
    }

    /// <summary>Brings letters and lines up to date.</summary>
    FittedText Fit()
    {
        Read();
        if (_isFitted)
            return _fitted;
        _fitted.Fit();
        (_isFitted, _isDrawn) = (true, false);
        return _fitted;
    }
}
