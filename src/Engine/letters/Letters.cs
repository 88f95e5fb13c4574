using System.Numerics;

namespace Engine;

/// <summary>What all texts of a game share: fonts, named marks and the sheet with the letters drawn so far.</summary>
public sealed class Letters(Fonts fonts, ISurface surface, PictureBook? pictures = null)
{
    /// <summary>
    /// The font of the player's language, since all letters of a word should look alike. Null where titles and texts
    /// have fonts of their own.
    /// </summary>
    public string? OwnFont
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Edition++;
        }
    }

    /// <summary>The meaning of `&lt;style=NAME&gt;`.</summary>
    public Dictionary<string, TextMark> Marks { get; } = new(StringComparer.OrdinalIgnoreCase);

    internal LetterSheet Sheet { get; } = new(surface);
    internal float PixelsPerUnit => surface.Fit.PixelsPerUnit;

    /// <summary>Changes when texts must choose their letters again.</summary>
    internal int Edition { get; private set; }

    internal Font Find(string font) => fonts.Find(font, OwnFont);

    /// <summary>The picture of `&lt;sprite=icons/coin&gt;`, in its own size.</summary>
    internal SpriteRecord? Icon(string name)
    {
        if (pictures is null || !pictures.Find(name, out Picture? picture) || picture.Sprite is not { } piece)
            return null;
        var icon = new SpriteRecord { Tint = uint.MaxValue };
        icon.Place(piece, Matrix3x2.Identity);
        return icon;
    }
}
