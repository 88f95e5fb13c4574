using System.Globalization;

namespace Server;

/// <summary>The player who asks, and all that the server keeps of him.</summary>
public sealed class Account
{
    const int LongestErrorDays = 370;

    readonly WireJson _json;
    readonly bool _isForDevelopers;
    readonly Dictionary<string, (object Record, string? Text)> _records = [];

    internal Account(string id, ServerSettings settings, IEntries entries, WireJson json, Content content)
    {
        Id = id;
        Entries = entries;
        _json = json;
        Content = content;
        Now = settings.Clock.GetUtcNow();
        _isForDevelopers = settings.IsForDevelopers;
        Store = settings.Store;
        Contact = settings.Contact;
    }

    public string Id { get; }

    /// <summary>This moment stays the same for the whole request.</summary>
    public DateTimeOffset Now { get; }

    /// <summary>In milliseconds since 1970.</summary>
    public long NowMs => Now.ToUnixTimeMilliseconds();

    /// <summary>When it was made, in milliseconds since 1970; now for one that is only being made.</summary>
    internal long MadeAtMs
    {
        get
        {
            long made = Get<AccountProfile>().createdAt;
            return made > 0 ? made : NowMs;
        }
    }

    /// <summary>This moment as answers write it.</summary>
    public string NowText => Now.UtcDateTime.ToString("O", CultureInfo.InvariantCulture);

    /// <summary>A moment as answers write it.</summary>
    public static string TextOf(long utcMs) =>
        DateTimeOffset.FromUnixTimeMilliseconds(utcMs).UtcDateTime.ToString("O", CultureInfo.InvariantCulture);

    /// <summary>A moment as those answers write it that count in whole seconds.</summary>
    internal static string SecondOf(long utcMs) =>
        DateTimeOffset
            .FromUnixTimeMilliseconds(utcMs)
            .ToString("yyyy-MM-dd'T'HH:mm:ss'Z'", CultureInfo.InvariantCulture);

    /// <summary>Today's name, as the game counts days.</summary>
    public string Day => GameDays.KeyAt(NowMs);

    /// <summary>The key under which the player asks now; empty without one.</summary>
    public string Wish { get; internal set; } = "";

    /// <summary>
    /// Only the server decides who is a developer: it has marked the account, or is for developers itself.
    /// </summary>
    public bool IsDeveloper => _isForDevelopers || Get<AccountProfile>().isDeveloper;

    /// <summary>On a server for developers nobody plays to win.</summary>
    public bool IsOnTrial => _isForDevelopers;

    /// <summary>Whether anything is sold for money on this server.</summary>
    public StoreMode Store { get; }

    /// <inheritdoc cref="ServerSettings.Contact"/>
    public string Contact { get; }

    /// <summary>Whether there is such an account at all.</summary>
    internal bool IsKnown => Entries.Find(nameof(AccountProfile)) is not null;

    /// <summary>What the asking device knows of the server's copy.</summary>
    public SaveCopyMark AskingSave { get; internal set; } = new();

    public Content Content { get; }

    public Economy Economy => Content.Get<Economy>(Economy.ResourceName);

    internal IEntries Entries { get; }

    /// <summary>The length of the answers that were kept during this request.</summary>
    internal int KeptLength { get; private set; }

    /// <summary>The names of all records that were asked for.</summary>
    internal IReadOnlyCollection<string> Read => _records.Keys;

    /// <summary>
    /// The account's record of that kind, or a new one. What is changed in it is kept when the function has answered.
    /// It is found by the name of its class, so who renames that loses what all players had.
    /// </summary>
    public T Get<T>()
        where T : class, new()
    {
        string name = typeof(T).Name;
        if (_records.TryGetValue(name, out (object Record, string? Text) known))
            return (T)known.Record;
        string? text = Entries.Find(name);
        T record = text is null ? new T() : _json.Read<T>(text)!; // A written record never says null.
        _records.Add(name, (record, text));
        return record;
    }

    // A clock may be wrong for a while, by a year at most, and then right again. So whatever follows the time begins by
    // the next, is thrown away by the one behind it, and goes on to another day through PastDays. What may not stay
    // that long goes by SettledTime.

    /// <summary>
    /// Brings a moment that lies in the future back to now: the clock was ahead when it was written, and is right
    /// again. It is kept also when the wish itself is refused, or it would be another "now" each time he asks.
    /// </summary>
    internal void BringBack<T>(ref long time, T record)
        where T : class
    {
        if (time <= NowMs)
            return;
        time = NowMs;
        Entries.Put(typeof(T).Name, _json.Write(record));
    }

    /// <summary>
    /// Whether something has been over for so long that it can be thrown away. Until then it is only not shown.
    /// </summary>
    internal bool IsLongOver(long endMs) => endMs < NowMs - LongestErrorDays * GameDays.DayMs;

    /// <inheritdoc cref="PastDays.Turn(string, string, string, string?)"/>
    internal Dictionary<string, T> Turn<T>(string what, string from, string to, Dictionary<string, T> had) =>
        Get<PastDays>().Turn(what, from, to, had.Count == 0 ? null : _json.Write(had)) is { } text
            ? _json.Read<Dictionary<string, T>>(text)! // Nor does what was written here on an earlier day.
            : [];

    /// <summary>The board of that name, on which all players are compared.</summary>
    public Board Board(string name) => new(name, this);

    /// <summary>Keeps an answer as long as somebody may ask for it again.</summary>
    internal void Keep(string name, string answer, DateTimeOffset until)
    {
        KeptLength += name.Length + answer.Length;
        Entries.Put(name, answer, until.ToUnixTimeMilliseconds());
    }

    internal void Save()
    {
        foreach ((string name, (object record, string? before)) in _records)
        {
            string text = _json.Write(record);
            if (text != before)
                Entries.Put(name, text);
        }
    }
}
