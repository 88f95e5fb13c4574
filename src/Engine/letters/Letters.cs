namespace Engine;

/// <summary>What all texts of a game share: fonts, language, named marks and the sheet with the letters drawn so far.</summary>
public sealed class Letters(Fonts fonts, ISurface surface)
{
    string _language = "ko";

    public string Language
    {
        get => _language;
        set
        {
            if (_language == value) return;
            _language = value;
            Edition++;
        }
    }

    /// <summary>The meaning of `&lt;style=NAME&gt;`.</summary>
    public Dictionary<string, TextMark> Marks { get; } = new(StringComparer.OrdinalIgnoreCase);

    /// <summary>Finds the picture of `&lt;sprite=NAME&gt;`, in any size; null when there is none.</summary>
    public Func<string, SpriteRecord?> Icon { get; set; } = _ => null;

    internal LetterSheet Sheet { get; } = new(surface);
    internal float PixelsPerUnit => surface.Fit.PixelsPerUnit;

    /// <summary>Changes when texts must choose their letters again.</summary>
    internal int Edition { get; private set; }

    internal Font Find(string font) => fonts.Find(font, _language);
}
