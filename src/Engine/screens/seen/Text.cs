using System.Numerics;

namespace Engine;

/// <summary>A text on a box. Files name it by its key; code sets what is read there.</summary>
public sealed class Text : Shown, IContent
{
    public TextRecord? text;
    public TextStyle? style;

    /// <summary>Where it lies in its box, unless the style's own place will do.</summary>
    public Spot? align;

    /// <summary>Replaces the colour of the style.</summary>
    public Color? color;

    /// <summary>Shows marks as they are: for what players write.</summary>
    public bool isPlain;

    /// <summary>
    /// Letters with fewer pixels can't be read. A wide window stands farther from the eye than a phone, so its letters
    /// need more.
    /// </summary>
    const float LeastPixels = 14,
        LeastPixelsWide = 15;

    TextBlock? _block;
    TextLook? _look;
    (TextStyle?, Spot?, Color?) _lookOf;

    /// <summary>The window for which the smallest readable size was worked out.</summary>
    (Area Seen, float PixelsPerUnit) _window;
    string? _value;
    int? _number;
    Func<string>? _write;

    /// <summary>The language in which the block was written; null when it must be written again.</summary>
    int? _edition;

    /// <summary>The text that is read. Setting it replaces the text of the key.</summary>
    public string Value
    {
        get => _value ?? _number?.ToString() ?? Written() ?? (text is null ? "" : Game.Of<Texts>().Get(text.Name));
        set => Read(value, null, null);
    }

    /// <summary>Shows what this function returns, and asks it again after each change of the language.</summary>
    public void WriteBy(Func<string> write) => Read(null, null, write);

    /// <summary>Shows a number. No string is made for it, so it may change in each step.</summary>
    public void Show(int number) => Read(null, number, null);

    /// <summary>Shows the text of this key, with its blanks filled.</summary>
    public void Show(string key, params object?[] values) => WriteBy(() => Game.Of<Texts>().Format(key, values));

    public int LetterCount => Block.LetterCount;

    /// <summary>How single letters come and go.</summary>
    public LetterMotion? Motion { get; set; }

    /// <summary>How wide the text is up to that place in it, as long as it stands in one line.</summary>
    public float WidthUpTo(int place) => Block.WidthUpTo(place);

    public bool IsShortened => Block.IsShortened;

    public bool BreaksWord => Block.BreaksWord;

    /// <summary>
    /// The size of the text in that room. Its letters shrink as far as they must and its style allows.
    /// </summary>
    public Vector2 SizeIn(Vector2 room)
    {
        Block.Room = room;
        return Block.Size;
    }

    /// <summary>How large its letters are on the canvas, as they lie in their box.</summary>
    public float LetterSize
    {
        get
        {
            Block.Room = Object.Need<Box>().Size;
            return Block.LetterSize * Enlarged;
        }
    }

    public Vector2 Preferred(float mostWidth) => Block.Preferred(mostWidth);

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha)
    {
        if (alpha * tint.A <= 0)
            return;
        TextBlock block = Block;
        block.Room = area.Size;
        // A text has its y downwards from its upper left corner.
        Matrix3x2 down = new(1, 0, 0, -1, area.Least.X, area.Most.Y);
        block.Draw(into, down * place, tint.WithAlpha(tint.A * alpha), Motion);
    }

    /// <summary>
    /// Its object may have moved to where things are enlarged differently, which changes the readable size.
    /// </summary>
    protected override void Enabled() => _window = default;

    void Read(string? value, int? number, Func<string>? write) =>
        (_value, _number, _write, _edition) = (value, number, write, null);

    /// <summary>Asked while a picture is made, where an error would end the game.</summary>
    string? Written()
    {
        try
        {
            return _write?.Invoke();
        }
        catch (Exception problem)
        {
            Report("the text", problem);
            return "";
        }
    }

    TextBlock Block
    {
        get
        {
            TextBlock block = _block ??= new TextBlock(Game.Of<Letters>());
            (block.Look, block.IsPlain) = (Look, isPlain);
            // A window that grows in both directions shows the same part of the canvas, with larger letters.
            (Area, float PixelsPerUnit) window = (Game.Screens.Window, block.PixelsPerUnit);
            if (_window != window)
            {
                _window = window;
                float pixels = WhenWide.IsWide(Game.Screens) ? LeastPixelsWide : LeastPixels;
                block.ReadableSize = pixels / (window.PixelsPerUnit * Enlarged);
            }
            // The list of mistakes in the content is written before there are any texts.
            int edition = Game.Find<Texts>()?.Edition ?? 0;
            if (_edition == edition)
                return block;
            _edition = edition;
            if (_number is { } number)
                block.Write(number);
            else
                block.Text = Value;
            return block;
        }
    }

    /// <summary>The style with what this text has of its own.</summary>
    TextLook Look
    {
        get
        {
            if (_look is not null && _lookOf == (style, align, color))
                return _look;
            _lookOf = (style, align, color);
            TextLook look = style?.look ?? new TextLook();
            if (align is not null || color is not null)
                look = look with { align = align ?? look.align, color = color ?? look.color };
            return _look = look;
        }
    }

    /// <summary>
    /// How much everything around it is enlarged in this window. What only grows for a moment doesn't count.
    /// </summary>
    float Enlarged
    {
        get
        {
            float scale = 1;
            for (SceneObject? at = Object; at is not null; at = at.Parent)
                if (at.Get<IEnlarges>() is { } one)
                    scale *= one.Scale;
            return scale;
        }
    }
}
