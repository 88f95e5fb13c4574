using Engine;

/// <summary>
/// All signs of one style. How they are written stands among the type styles, as "damage-critical" and so on.
/// </summary>
public sealed class DamageNumberGlyphs
{
    const int DecimalPoint = 10,
        K = 11,
        M = 12,
        Plus = 13,
        Minus = 14,
        Shield = 15;
    static readonly IReadOnlyList<string> _signs =
    [
        "0",
        "1",
        "2",
        "3",
        "4",
        "5",
        "6",
        "7",
        "8",
        "9",
        ".",
        "K",
        "M",
        "+",
        "-",
        "<sprite=icons/shield>",
    ];

    readonly DamageNumberGlyph[] _glyphs;
    readonly string _wordKey;

    DamageNumberGlyphs(Letters letters, TextLook look, TextBlock? word, string wordKey)
    {
        _glyphs = [.. _signs.Select(sign => new DamageNumberGlyph(letters, look, sign))];
        (Word, _wordKey) = (word, wordKey);
    }

    /// <summary>Stands above the number: what was special about the hit.</summary>
    public TextBlock? Word { get; }

    public DamageNumberGlyph ShieldIcon => _glyphs[Shield];

    /// <summary>Null for a style that nothing is written in.</summary>
    public static DamageNumberGlyphs? Find(DamageNumberStyle style)
    {
        string name = "damage-" + style.ToString().ToLowerInvariant();
        Content content = Game.Of<Content>();
        if (content.Find<TextStyle>(name) is not { } type)
            return null;
        Letters letters = Game.Of<Letters>();
        TextBlock? word = content.Find<TextStyle>(name + "-word") is { } small
            ? new(letters) { Look = small.look }
            : null;
        return new(letters, type.look, word, name.Replace('-', '.'));
    }

    public DamageNumberGlyph Get(DamageNumberToken token) =>
        _glyphs[
            token.Type switch
            {
                DamageNumberTokenType.DecimalPoint => DecimalPoint,
                DamageNumberTokenType.K => K,
                DamageNumberTokenType.M => M,
                _ => token.Value,
            }
        ];

    public DamageNumberGlyph? Get(DamageNumberSymbol symbol) =>
        symbol switch
        {
            DamageNumberSymbol.Plus => _glyphs[Plus],
            DamageNumberSymbol.Minus => _glyphs[Minus],
            _ => null,
        };

    /// <summary>Writes the word anew, since the player may have changed the language.</summary>
    public void Translate(Texts texts)
    {
        if (Word is { } word)
            word.Text = texts.Get(_wordKey);
    }
}
