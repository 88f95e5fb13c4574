using System.Buffers;
using System.Globalization;
using System.Numerics;
using System.Text;

namespace Engine;

/// <summary>
/// Turns a text with marks into letters: `&lt;color=#ffc63d&gt;`, `&lt;style=gold&gt;`, `&lt;b&gt;`, `&lt;size=40&gt;`
/// or `&lt;size=80%&gt;`, each up to its `&lt;/color&gt;` and so on, and `&lt;gold&gt;` for `&lt;style=gold&gt;`;
/// `&lt;br&gt;` and `&lt;sprite=icons/coin&gt;` stand alone. Whatever is no mark is shown as it is.
/// </summary>
sealed class MarkReader(Letters letters)
{
    /// <summary>The sign that stands in texts for anything that is no letter.</summary>
    const int ObjectRune = 0xFFFC;

    readonly List<(string Name, Hand Before)> _open = [];
    Hand _hand;

    /// <summary>How the next letter is written.</summary>
    record struct Hand(Font Font, float Size, Color Color, bool IsBold);

    /// <param name="isPlain">Marks are shown as well, since a player wrote them.</param>
    public void Read(ReadOnlySpan<char> text, TextLook look, bool isPlain, List<TextLetter> into)
    {
        _open.Clear();
        into.Clear();
        _hand = new Hand(letters.Find(look.font), look.size, look.color, false);
        for (int at = 0; at < text.Length; )
        {
            int length = isPlain ? 0 : ReadMark(text, at, look, into);
            at += length > 0 ? length : ReadLetter(text, at, into);
        }
    }

    int ReadLetter(ReadOnlySpan<char> text, int at, List<TextLetter> into)
    {
        // Half a surrogate pair, such as a name that was cut, must not end the game.
        if (Rune.DecodeFromUtf16(text[at..], out Rune rune, out int length) != OperationStatus.Done)
            rune = Rune.ReplacementChar;
        if (rune.Value is not ('\r' or 0xFEFF or >= 0xFE00 and <= 0xFE0F))
            Add(rune.Value, at, into);
        return length;
    }

    void Add(int rune, int at, List<TextLetter> into)
    {
        Glyph glyph = rune == '\n' ? default : _hand.Font.Find(rune);
        into.Add(new(at, rune, glyph, _hand.Size, _hand.Color.Packed, _hand.IsBold, null));
    }

    /// <summary>The length of the mark that stands there; 0 when there is none, or none that is known.</summary>
    int ReadMark(ReadOnlySpan<char> text, int at, TextLook look, List<TextLetter> into)
    {
        if (text[at] != '<')
            return 0;
        int end = text[at..].IndexOf('>');
        return end > 0 && Obey(text.Slice(at + 1, end - 1), at, look, into) ? end + 1 : 0;
    }

    /// <summary>Does what a mark says. One that is unknown gives false, and is shown as it is written.</summary>
    /// <param name="mark">Without its angle brackets.</param>
    bool Obey(ReadOnlySpan<char> mark, int at, TextLook look, List<TextLetter> into)
    {
        if (mark.Length > 0 && mark[0] == '/')
            return Close(mark[1..]);
        int equals = mark.IndexOf('=');
        Hand before = _hand;
        if (equals < 0 && letters.Marks.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(mark, out TextMark? named))
        {
            _hand = With(named);
            _open.Add((mark.ToString(), before));
            return true;
        }
        Span<char> lower = stackalloc char[8];
        int length = (equals < 0 ? mark : mark[..equals]).ToLowerInvariant(lower);
        if (length < 0)
            return false;
        ReadOnlySpan<char> name = lower[..length],
            value = equals < 0 ? default : mark[(equals + 1)..].Trim("\"'");
        switch (name)
        {
            case "br" when equals < 0:
                Add('\n', at, into);
                return true;
            case "b" when equals < 0:
                _hand.IsBold = true;
                break;
            case "color" when Color.TryParse(value, out Color color):
                _hand.Color = color;
                break;
            case "size" when Size(value, look.size) is { } size:
                _hand.Size = size;
                break;
            case "style" when letters.Marks.TryGetValue(value.ToString(), out TextMark? style):
                _hand = With(style);
                break;
            case "sprite" when letters.Icon(value.ToString()) is { } icon:
                var glyph = new Glyph(null!, 0, icon.RightX / icon.DownY); // An icon is drawn without a font.
                into.Add(new(at, ObjectRune, glyph, _hand.Size, _hand.Color.Packed, _hand.IsBold, icon));
                return true;
            default:
                return false;
        }
        _open.Add((name.ToString(), before));
        return true;
    }

    Hand With(TextMark style) =>
        _hand with
        {
            Size = _hand.Size * style.scale,
            Color = style.color ?? _hand.Color,
            IsBold = _hand.IsBold || style.bold,
        };

    bool Close(ReadOnlySpan<char> name)
    {
        int at = _open.Count - 1;
        while (at >= 0 && !name.Equals(_open[at].Name, StringComparison.OrdinalIgnoreCase))
            at--;
        if (at < 0)
            return false;
        _hand = _open[at].Before;
        // Marks opened inside end with the one around them.
        _open.RemoveRange(at, _open.Count - at);
        return true;
    }

    static float? Size(ReadOnlySpan<char> value, float usual)
    {
        bool isShare = value.EndsWith("%");
        if (
            !float.TryParse(
                isShare ? value[..^1] : value,
                NumberStyles.AllowDecimalPoint,
                CultureInfo.InvariantCulture,
                out float size
            )
            || size <= 0
        )
            return null;
        return isShare ? usual * size / 100 : size;
    }
}

/// <param name="At">Where it stands in the written text.</param>
readonly record struct TextLetter(
    int At,
    int Rune,
    Glyph Glyph,
    float Size,
    uint Color,
    bool IsBold,
    SpriteRecord? Icon
)
{
    /// <param name="scale">How wide and how high letters are written. An icon keeps its shape.</param>
    public float Width(Vector2 scale) => Glyph.Advance * Size * (Icon is null ? scale.X : scale.Y);
}
