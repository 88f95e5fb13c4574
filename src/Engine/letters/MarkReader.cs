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
    readonly List<(string Name, Hand Before)> _open = [];

    /// <summary>How the next letter is written.</summary>
    record struct Hand(Font Font, float Size, Color Color, Color Outline, bool IsBold);

    /// <param name="isPlain">Marks are shown as well, since a player wrote them.</param>
    public void Read(ReadOnlySpan<char> text, TextLook look, bool isPlain, List<TextLetter> into)
    {
        _open.Clear();
        into.Clear();
        var hand = new Hand(letters.Find(look.font), look.size, look.color, look.outlineColor, false);
        for (int i = 0; i < text.Length; )
        {
            if (
                !isPlain
                && text[i] == '<'
                && text[i..].IndexOf('>') is var end and > 0
                && Mark(text.Slice(i + 1, end - 1), look, i, ref hand, into)
            )
            {
                i += end + 1;
                continue;
            }
            // Half a surrogate pair, such as a name that was cut, must not end the game.
            if (Rune.DecodeFromUtf16(text[i..], out Rune rune, out int length) != System.Buffers.OperationStatus.Done)
                rune = Rune.ReplacementChar;
            if (rune.Value is not ('\r' or 0xFEFF or >= 0xFE00 and <= 0xFE0F))
                Add(rune.Value, i, hand, into);
            i += length;
        }
    }

    static void Add(int rune, int at, in Hand hand, List<TextLetter> into) =>
        into.Add(
            new TextLetter(
                at,
                rune,
                rune == '\n' ? default : hand.Font.Find(rune),
                hand.Size,
                hand.Color.Packed,
                hand.Outline.Packed,
                hand.IsBold,
                null
            )
        );

    bool Mark(ReadOnlySpan<char> mark, TextLook look, int at, ref Hand hand, List<TextLetter> into)
    {
        if (mark.Length > 0 && mark[0] == '/')
            return Close(mark[1..], ref hand);
        int equals = mark.IndexOf('=');
        Hand before = hand;
        if (equals < 0 && letters.Marks.GetAlternateLookup<ReadOnlySpan<char>>().TryGetValue(mark, out TextMark? named))
        {
            hand = Write(named, hand);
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
                Add('\n', at, hand, into);
                return true;
            case "b" when equals < 0:
                hand.IsBold = true;
                break;
            case "color" when Color.TryParse(value, out Color color):
                hand.Color = color;
                break;
            case "size" when Size(value, look.size) is { } size:
                hand.Size = size;
                break;
            case "style" when letters.Marks.TryGetValue(value.ToString(), out TextMark? style):
                hand = Write(style, hand);
                break;
            case "sprite" when letters.Icon(value.ToString()) is { } icon:
                into.Add(
                    new TextLetter(
                        at,
                        0xFFFC,
                        new Glyph(null!, 0, icon.RightX / icon.DownY),
                        hand.Size,
                        0,
                        0,
                        false,
                        icon
                    )
                ); // An icon is drawn without a font.
                return true;
            default:
                return false;
        }
        _open.Add((name.ToString(), before));
        return true;
    }

    Hand Write(TextMark style, in Hand hand) =>
        new(
            style.font is null ? hand.Font : letters.Find(style.font),
            hand.Size * style.scale,
            style.color ?? hand.Color,
            style.outlineColor ?? hand.Outline,
            hand.IsBold || style.bold
        );

    bool Close(ReadOnlySpan<char> name, ref Hand hand)
    {
        int at = _open.Count - 1;
        while (at >= 0 && !name.Equals(_open[at].Name, StringComparison.OrdinalIgnoreCase))
            at--;
        if (at < 0)
            return false;
        hand = _open[at].Before;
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
    uint Outline,
    bool IsBold,
    SpriteRecord? Icon
)
{
    /// <param name="scale">How wide and how high letters are written. An icon keeps its shape.</param>
    public float Width(Vector2 scale) => Glyph.Advance * Size * (Icon is null ? scale.X : scale.Y);
}
