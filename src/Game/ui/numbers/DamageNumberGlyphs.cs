using Engine;

/// <summary>
/// All signs of one style. How they are written stands among the type styles, as "damage-critical" and so on.
/// </summary>
public sealed class DamageNumberGlyphs
{
    readonly DamageNumberGlyph[] _digits;
    readonly DamageNumberGlyph _decimalPoint,
        _thousands,
        _millions,
        _plus,
        _minus;
    readonly string _wordKey;

    DamageNumberGlyphs(Letters letters, TextLook look, TextBlock? word, string wordKey)
    {
        _digits = [.. Enumerable.Range(0, 10).Select(digit => Shape($"{digit}"))];
        (_decimalPoint, _thousands, _millions) = (Shape("."), Shape("K"), Shape("M"));
        (_plus, _minus, ShieldIcon) = (Shape("+"), Shape("-"), Shape("<sprite=icons/shield>"));
        (Word, _wordKey) = (word, wordKey);

        DamageNumberGlyph Shape(string sign) => new(letters, look, sign);
    }

    /// <summary>Stands above the number: what was special about the hit.</summary>
    public TextBlock? Word { get; }

    public DamageNumberGlyph ShieldIcon { get; }

    public static DamageNumberGlyphs Make(DamageNumberStyle style)
    {
        string name = "damage-" + style.ToString().ToLowerInvariant();
        Content content = Game.Of<Content>();
        Letters letters = Game.Of<Letters>();
        TextBlock? word = content.Find<TextStyle>(name + "-word") is { } small
            ? new(letters) { Look = small.look }
            : null;
        return new(letters, content.Get<TextStyle>(name).look, word, name.Replace('-', '.'));
    }

    public DamageNumberGlyph Get(DamageNumberToken token) =>
        token.Type switch
        {
            DamageNumberTokenType.DecimalPoint => _decimalPoint,
            DamageNumberTokenType.K => _thousands,
            DamageNumberTokenType.M => _millions,
            _ => _digits[token.Value],
        };

    public DamageNumberGlyph? Get(DamageNumberSymbol symbol) =>
        symbol switch
        {
            DamageNumberSymbol.Plus => _plus,
            DamageNumberSymbol.Minus => _minus,
            _ => null,
        };

    /// <summary>Writes the word anew, since the player may have changed the language.</summary>
    public void Translate(Texts texts)
    {
        if (Word is { } word)
            word.Text = texts.Get(_wordKey);
    }
}
