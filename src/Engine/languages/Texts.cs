using System.Globalization;

namespace Engine;

/// <summary>All texts of the game in the player's language, by their keys.</summary>
public sealed class Texts(Content content)
{
    public const string Korean = GameLanguage.Korean,
        English = GameLanguage.English;

    readonly Dictionary<string, Dictionary<TextRecord, TextRecord>> _forms = [];
    Dictionary<string, string>? _translated;
    CultureInfo _writing = WritingOf(Korean);

    /// <summary>Changes with the language, so that shown texts know when to ask again.</summary>
    public int Edition { get; private set; }

    public event Action? Changed;

    /// <summary>The languages in which players can read everything, in the order in which they are offered.</summary>
    public IReadOnlyList<string> Languages { get; } =
    [
        .. content
            .All<GameLanguage>()
            .Where(static language => language.isComplete)
            .Select(static language => language.Name),
    ];

    /// <summary>
    /// A code such as "en-US". It may be set by its beginning: "en". One that the game doesn't know changes nothing.
    /// </summary>
    public string Language
    {
        get;
        set
        {
            if (GameLanguage.CodeOf(content, value) is not { } language || language == field)
                return;
            field = language;
            _writing = WritingOf(language);
            ReadAgain();
        }
    } = Korean;

    /// <summary>
    /// While it is "mouse", the text of the key "start.mouse" is read in place of that of "start", if there is one.
    /// Empty for none.
    /// </summary>
    public string Form
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            Edition++;
        }
    } = "";

    /// <summary>
    /// The font that the player's language needs; null when the usual ones for titles and texts will do.
    /// </summary>
    public string? Font => Own.font;

    /// <summary>How the player's language writes numbers and dates.</summary>
    public static CultureInfo Writing => Game.Find<Texts>()?._writing ?? CultureInfo.InvariantCulture;

    /// <summary>The percent sign, behind a blank where the player's language has one.</summary>
    public static string Percent => Game.Find<Texts>()?.Own.percent ?? "%";

    /// <summary>What the player's language puts between a name and its value: ": ".</summary>
    public static string Colon => Game.Find<Texts>()?.Own.colon ?? ": ";

    GameLanguage Own => content.Get<GameLanguage>(Language);

    /// <summary>Reads the texts again, for another language or after a developer has edited one.</summary>
    public void ReadAgain()
    {
        _forms.Clear();
        _translated = Language is Korean or English ? null : Translations.Read(content, Language);
        Edition++;
        Changed.Tell("texts");
    }

    /// <summary>Null when there is no such key.</summary>
    public string? Find(string key) => content.Find<TextRecord>(key) is { } text ? Of(text) : null;

    /// <summary>
    /// The text in the player's language, also when it stands inside another record. What nobody has translated yet is
    /// read in English.
    /// </summary>
    public string Of(TextRecord text)
    {
        if (Form.Length > 0)
            text = FormsOf(Form).GetValueOrDefault(text, text);
        return Language == Korean ? text.ko : _translated?.GetValueOrDefault(text.Name) ?? text.en;
    }

    /// <summary>The key itself where there is no text: seen at once, and no crash.</summary>
    public string Get(string key) => Find(key) ?? key;

    /// <summary>With fewer values than blanks, the text as it stands.</summary>
    public string Format(string key, params ReadOnlySpan<object?> values)
    {
        string text = Get(key);
        if (TryFill(text, values) is { } filled)
            return filled;
        Log.Error($"[texts] {key} has other blanks than the {values.Length} values that it was given");
        return text;
    }

    /// <summary>
    /// Fills the blanks as the player's language writes numbers, whole ones in groups: "12,000". A text with other
    /// blanks throws.
    /// </summary>
    public static string Fill(string text, params ReadOnlySpan<object?> values) =>
        string.Format(new SentenceNumbers(Writing), text, values);

    /// <summary>A text that can't be filled stays as it stands: one with empty blanks is better than none.</summary>
    public static string FillOrKeep(string text, params ReadOnlySpan<object?> values) => TryFill(text, values) ?? text;

    /// <summary>Null when the text has other blanks.</summary>
    public static string? TryFill(string text, params ReadOnlySpan<object?> values)
    {
        try
        {
            return Fill(text, values);
        }
        catch (FormatException)
        {
            return null;
        }
    }

    Dictionary<TextRecord, TextRecord> FormsOf(string form)
    {
        if (_forms.TryGetValue(form, out Dictionary<TextRecord, TextRecord>? known))
            return known;
        _forms[form] = known = [];
        string end = $".{form}";
        foreach (TextRecord text in content.All<TextRecord>())
            if (
                text.Name.EndsWith(end, StringComparison.Ordinal)
                && content.Find<TextRecord>(text.Name[..^end.Length]) is { } usual
            )
                known[usual] = text;
        return known;
    }

    static CultureInfo WritingOf(string language)
    {
        bool isPlain = language is Korean or English;
        var writing = (CultureInfo)
            (isPlain ? CultureInfo.InvariantCulture : CultureInfo.GetCultureInfo(language)).Clone();
        if (isPlain)
            writing.DateTimeFormat.ShortDatePattern = "yyyy-MM-dd";
        // Few fonts have the narrow blank that French puts between its thousands.
        writing.NumberFormat.NumberGroupSeparator = writing.NumberFormat.NumberGroupSeparator.Replace(
            '\u202f',
            '\u00a0'
        );
        return writing;
    }
}
