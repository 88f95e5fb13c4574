using System.Numerics;
using System.Text;

namespace Engine;

/// <summary>
/// One text in its room. It is shaped when text, look or room change, and copied into the drawing list otherwise.
/// Sizes are the same in every window and without one, but for letters that would be too small to read.
/// </summary>
public sealed class TextBlock(Letters letters)
{
    /// <summary>Still read on a phone, but no design: rather that than cut.</summary>
    const int Tiny = 20;
    const int MostDigits = 11;

    /// <summary>How much narrower than their font letters may become before they would have to be too small.</summary>
    const float Narrowest = 0.6f,
        NarrowStep = 0.05f;

    /// <summary>What even the tallest letters fill of their size.</summary>
    const float Ink = 0.9f;

    static readonly TextLook _plain = new();

    readonly MarkReader _reader = new(letters);
    readonly List<TextLetter> _letters = [];
    readonly List<TextLine> _lines = [],
        _tried = [];

    ReadOnlyMemory<char> _text;
    char[]? _digits;
    TextLook _look = _plain;
    Vector2 _room = new(float.PositiveInfinity);
    int _edition = -1;
    bool _isPlain,
        _isRead,
        _isPlaced,
        _isDrawn,
        _breaksWord;
    float _readableSize;
    Vector2 _scale = Vector2.One;
    Vector2 _size;
    (float Width, Vector2 Size)? _preferred;

    SpriteRecord[] _sprites = [];
    int[] _owners = [];
    int _count,
        _sheetEdition;
    float _pixelsPerUnit;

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

    /// <summary>Replaces the text by a number, for which no new one is made.</summary>
    public void Write(int number)
    {
        _digits ??= new char[MostDigits];
        number.TryFormat(_digits, out int length);
        (_text, _isRead) = (_digits.AsMemory(0, length), false);
    }

    /// <summary>Marks in it are no marks.</summary>
    public bool IsPlain
    {
        get => _isPlain;
        set
        {
            if (_isPlain == value)
                return;
            _isPlain = value;
            _isRead = false;
        }
    }

    public TextLook Look
    {
        get => _look;
        set
        {
            if (ReferenceEquals(_look, value))
                return;
            if (_look != value)
                _isRead = false;
            _look = value;
        }
    }

    /// <summary>Width and height that it may fill; infinite unless set.</summary>
    public Vector2 Room
    {
        get => _room;
        set
        {
            if (_room == value)
                return;
            _room = value;
            _isPlaced = false;
        }
    }

    /// <summary>
    /// Letters grow up to this size where their room allows it, and become narrower for it, since smaller ones can't be
    /// read in that window; 0 = never.
    /// </summary>
    public float ReadableSize
    {
        get => _readableSize;
        set
        {
            if (_readableSize == value)
                return;
            _readableSize = value;
            (_isPlaced, _preferred) = (false, null);
        }
    }

    /// <summary>Letters that a typewriter has to show, blanks included and marks not.</summary>
    public int LetterCount
    {
        get
        {
            Read();
            return _letters.Count;
        }
    }

    /// <summary>What it fills of its room.</summary>
    public Vector2 Size
    {
        get
        {
            Place();
            return _size;
        }
    }

    /// <summary>The letter size that automatic sizing chose.</summary>
    public float LetterSize
    {
        get
        {
            Place();
            return _look.size * _scale.Y;
        }
    }

    public bool IsShortened
    {
        get
        {
            Place();
            return _lines.Exists(line => line.IsCut);
        }
    }

    /// <summary>A word is wider than the room, so it goes on in the next line.</summary>
    public bool BreaksWord
    {
        get
        {
            Place();
            return _breaksWord;
        }
    }

    /// <summary>What a player reads, line by line, without marks.</summary>
    public string ShownText
    {
        get
        {
            Place();
            var shown = new StringBuilder();
            foreach (TextLine line in _lines)
            {
                if (shown.Length > 0 || line.Start > 0)
                    shown.Append('\n');
                for (int i = line.Start; i < line.End; i++)
                    shown.Append(char.ConvertFromUtf32(_letters[i].Rune));
                if (line.IsCut)
                    shown.Append('…');
            }
            return shown.ToString();
        }
    }

    /// <summary>The size that it likes when it may be that wide at most.</summary>
    public Vector2 Preferred(float mostWidth = float.PositiveInfinity)
    {
        Read();
        if (_preferred is { } known && known.Width == mostWidth)
            return known.Size;
        float letters = Math.Max(_look.size, _readableSize);
        Vector2 size = TextFlow.Flow(
            _letters,
            new(letters / _look.size),
            _look.wraps ? mostWidth : float.PositiveInfinity,
            _look.lineHeight,
            letters,
            _tried,
            out _,
            IsCentered
        );
        _preferred = (mostWidth, size);
        return size;
    }

    /// <summary>
    /// How wide the text is up to that place in it, blanks included, as long as it stands in one line.
    /// </summary>
    public float WidthUpTo(int place)
    {
        Place();
        float width = 0;
        for (int i = 0; i < _letters.Count && _letters[i].At < place; i++)
            width += _letters[i].Width(_scale);
        return width;
    }

    /// <param name="place">From the room, with its upper left corner at 0 and y downwards, to the drawing list.</param>
    /// <param name="shown">A typewriter shows the first letters only.</param>
    public void Draw(
        SpriteList into,
        in Matrix3x2 place,
        Color tint,
        int shown = int.MaxValue,
        LetterMotion? motion = null
    )
    {
        Place();
        if (!_isDrawn || _sheetEdition != letters.Sheet.Edition || _pixelsPerUnit != letters.PixelsPerUnit)
            Shape();
        bool isUpright =
            MathF.Abs(place.M11 - 1) + MathF.Abs(place.M22 - 1) + MathF.Abs(place.M12) + MathF.Abs(place.M21) < 1e-4f;
        // On whole pixels, or small letters blur. Turned or growing ones would tremble instead.
        Vector2 corner = isUpright ? new(Snap(place.M31), Snap(place.M32)) : place.Translation;
        for (int i = 0; i < _count; i++)
        {
            if (_owners[i] >= shown)
                continue;
            SpriteRecord sprite = _sprites[i];
            if (motion is not null)
            {
                LetterPose pose = motion(_owners[i]);
                if (pose is { Alpha: <= 0 } or { Scale: 0 })
                    continue;
                sprite.Apply(
                    new(
                        pose.Scale,
                        0,
                        0,
                        pose.Scale,
                        sprite.X * (1 - pose.Scale) + pose.Shift.X,
                        sprite.Y * (1 - pose.Scale) - pose.Shift.Y
                    )
                );
                if (pose.Alpha < 1)
                    sprite.Tint = Color.White.WithAlpha(pose.Alpha).Over(sprite.Tint);
            }
            if (isUpright)
                (sprite.X, sprite.Y) = (sprite.X + corner.X, sprite.Y + corner.Y);
            else
                sprite.Apply(place);
            if (tint != Color.White)
                sprite.Tint = tint.Over(sprite.Tint);
            into.Add(sprite);
        }
    }

    bool IsCentered => _look.align.Anchor.X == 0.5f;

    float Snap(float units) => MathF.Round(units * _pixelsPerUnit) / _pixelsPerUnit;

    void Read()
    {
        if (_isRead && _edition == letters.Edition)
            return;
        _reader.Read(_text.Span, _look, _isPlain, _letters);
        (_isRead, _edition, _isPlaced, _preferred) = (true, letters.Edition, false, null);
    }

    void Place()
    {
        Read();
        if (_isPlaced)
            return;
        (_isPlaced, _isDrawn) = (true, false);
        bool fits = Shrink();
        if (_look.size * _scale.Y < _readableSize)
            fits = Grow();
        if (!fits && _look.shortens)
            Shorten();
        else if (fits && IsCentered && _look.wraps && _lines.Count > 1)
            _size = TextFlow.Flow(
                _letters,
                _scale,
                _room.X,
                _look.lineHeight,
                _look.size * _scale.Y,
                _lines,
                out _,
                isEven: true
            );
    }

    /// <summary>To its room. False when nothing is small enough.</summary>
    bool Shrink()
    {
        if (Flow(_look.size))
            return true;
        if (_look.leastSize <= 0)
            return false;
        // Whole sizes only, or a text that changes a little would flicker between many.
        int least = (int)MathF.Ceiling(_look.leastSize),
            most = (int)MathF.Ceiling(_look.size) - 1;
        while (least < most)
        {
            int middle = (least + most + 1) / 2;
            if (Flow(middle))
                least = middle;
            else
                most = middle - 1;
        }
        bool fits = Flow(least);
        // Some languages take a third more room than Korean and English, for which the screens were made.
        while (!fits && !_look.shortens && least > Tiny)
            fits = Flow(--least);
        return fits;
    }

    /// <summary>
    /// Towards a size that can be read, also into the air that lies above a first line and below a last one.
    /// </summary>
    bool Grow()
    {
        float before = _look.size * _scale.Y;
        for (float size = _readableSize; size > before; size = MathF.Ceiling(size) - 1)
        {
            float air = Math.Max(0, size * (_look.lineHeight - Ink));
            if (Flow(size, air))
                return true;
            if (!Flow(size, air, Narrowest))
                continue;
            float breadth = 1 - NarrowStep;
            while (breadth > Narrowest && !Flow(size, air, breadth))
                breadth -= NarrowStep;
            return breadth > Narrowest || Flow(size, air, Narrowest);
        }
        return Flow(before);
    }

    /// <summary>Whether it fits its room in that size without breaking a word.</summary>
    bool Flow(float size, float air = 0, float breadth = 1)
    {
        _scale = new Vector2(breadth, 1) * (size / _look.size);
        _size = TextFlow.Flow(
            _letters,
            _scale,
            _look.wraps ? _room.X : float.PositiveInfinity,
            _look.lineHeight,
            size,
            _lines,
            out _breaksWord
        );
        return !_breaksWord && _size.X <= _room.X + 0.01f && _size.Y - air <= _room.Y + 0.01f;
    }

    void Shorten()
    {
        float height = 0;
        int whole = 0;
        while (whole < _lines.Count && (whole == 0 || height + _lines[whole].Height <= _room.Y + 0.01f))
            height += _lines[whole++].Height;
        bool lacksLines = whole < _lines.Count;
        _lines.RemoveRange(whole, _lines.Count - whole);
        float width = 0;
        for (int i = 0; i < whole; i++)
        {
            TextLine line = _lines[i];
            if (line.Width > _room.X + 0.01f || lacksLines && i == whole - 1)
            {
                float dots = Dots.Advance * _look.size * _scale.X;
                while (line.End > line.Start && line.Width + dots > _room.X)
                    line = TextFlow.Line(
                        _letters,
                        line.Start,
                        line.End - 1,
                        _scale,
                        _look.lineHeight,
                        _look.size * _scale.Y
                    );
                _lines[i] = line = line with { Width = line.Width + dots, IsCut = true };
            }
            width = Math.Max(width, line.Width);
        }
        _size = new(width, height);
    }

    Glyph Dots => letters.Find(_look.font).Find('…');

    /// <summary>Makes the sprites for the window as it is now.</summary>
    void Shape()
    {
        (_isDrawn, _sheetEdition, _pixelsPerUnit, _count) = (true, letters.Sheet.Edition, letters.PixelsPerUnit, 0);
        // All shadows and outlines go first, or each would cover the letter before it.
        if (_look.shadowColor.A > 0)
            AddLayer(Layer.Shadow);
        if (_look.outline > 0)
            AddLayer(Layer.Outline);
        AddLayer(Layer.Letter);
    }

    void AddLayer(Layer layer)
    {
        float middle = letters.Find(_look.font).Middle;
        float top = float.IsFinite(_room.Y) ? (_room.Y - _size.Y) * (1 - _look.align.Anchor.Y) : 0,
            room = float.IsFinite(_room.X) ? _room.X : _size.X;
        foreach (TextLine line in _lines)
        {
            float x = (room - line.Width) * _look.align.Anchor.X,
                center = top + line.Height / 2,
                baseLine = center + middle * line.Height / _look.lineHeight;
            for (int i = line.Start; i < line.End; i++)
            {
                TextLetter letter = _letters[i];
                float width = letter.Width(_scale);
                if (letter.Icon is not { } icon)
                    AddLetter(layer, i, letter, x, baseLine);
                else if (layer == Layer.Letter)
                    Add(
                        i,
                        icon with
                        {
                            X = x + width / 2,
                            Y = center,
                            RightX = width / 2,
                            RightY = 0,
                            DownX = 0,
                            DownY = letter.Size * _scale.Y / 2,
                        }
                    );
                x += width;
            }
            top += line.Height;
            if (!line.IsCut)
                continue;
            int last = Math.Max(line.Start, line.End - 1);
            AddLetter(layer, last, _letters[last] with { Glyph = Dots, Size = _look.size }, x, baseLine);
        }
    }

    void AddLetter(Layer layer, int owner, in TextLetter letter, float x, float baseLine)
    {
        float outline = layer == Layer.Letter ? 0 : _look.outline;
        LetterSpot spot = letters.Sheet.Find(
            new LetterKey(
                letter.Glyph.File,
                letter.Glyph.Number,
                Quarters(letter.Size * _scale.Y),
                Quarters(outline),
                layer == Layer.Shadow ? Quarters(_look.shadowSoftness) : (ushort)0,
                letter.IsBold,
                (byte)MathF.Round(LetterKey.Whole * _scale.X / _scale.Y)
            )
        );
        if (spot.Width == 0)
            return;
        baseLine += letter.Glyph.Drop * letter.Size * _scale.Y;
        if (layer == Layer.Shadow)
            (x, baseLine) = (x + _look.shadow.X, baseLine - _look.shadow.Y);
        float left = MathF.Round(x * _pixelsPerUnit) + spot.Left,
            upper = MathF.Round(baseLine * _pixelsPerUnit) + spot.Top;
        Add(
            owner,
            SpriteRecord.Upright(
                (left + spot.Width / 2f) / _pixelsPerUnit,
                (upper + spot.Height / 2f) / _pixelsPerUnit,
                spot.Width / _pixelsPerUnit,
                spot.Height / _pixelsPerUnit
            ) with
            {
                Left = spot.X,
                Top = spot.Y,
                Right = (ushort)(spot.X + spot.Width),
                Bottom = (ushort)(spot.Y + spot.Height),
                Page = spot.Page,
                Tint = layer switch
                {
                    Layer.Letter => letter.Color,
                    Layer.Outline => letter.Outline,
                    _ => _look.shadowColor.Packed,
                },
            }
        );
    }

    ushort Quarters(float units) => (ushort)MathF.Round(units * _pixelsPerUnit * 4);

    void Add(int owner, in SpriteRecord sprite)
    {
        if (_count == _sprites.Length)
        {
            int room = Math.Max(16, _count * 2);
            Array.Resize(ref _sprites, room);
            Array.Resize(ref _owners, room);
        }
        (_sprites[_count], _owners[_count]) = (sprite, owner);
        _count++;
    }

    enum Layer
    {
        Shadow,
        Outline,
        Letter,
    }
}
