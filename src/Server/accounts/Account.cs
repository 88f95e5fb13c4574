using System.Globalization;

namespace Server;

/// <summary>The account that a request belongs to, with everything that the server stores for it.</summary>
public sealed class Account
{
    const int LongestErrorDays = 370;

    /// <summary>How long a request may be on its way, which it can't say itself.</summary>
    internal const long OnItsWayMs = 60_000;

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
        HostNow = HostTime.Now(settings.Clock);
        _isForDevelopers = settings.IsForDevelopers;
        Store = settings.Store;
        Contact = settings.Contact;
    }

    public string Id { get; }

    /// <summary>The time of the request. It doesn't advance while the request is handled.</summary>
    public DateTimeOffset Now { get; }

    /// <summary>In milliseconds since 1970.</summary>
    public long NowMs => Now.ToUnixTimeMilliseconds();

    internal HostTime HostNow { get; }

    /// <summary>
    /// When the account was created, in milliseconds since 1970. While it is being created, that is now.
    /// </summary>
    internal long MadeAtMs
    {
        get
        {
            long made = Get<AccountProfile>().createdAt;
            return made > 0 ? made : NowMs;
        }
    }

    /// <summary>The time of the request in the format of most answers.</summary>
    public string NowText => Now.UtcDateTime.ToString("O", CultureInfo.InvariantCulture);

    /// <summary>A time in the format of most answers.</summary>
    public static string TextOf(long utcMs) =>
        DateTimeOffset.FromUnixTimeMilliseconds(utcMs).UtcDateTime.ToString("O", CultureInfo.InvariantCulture);

    /// <summary>A time in the format of the answers that count in whole seconds.</summary>
    internal static string SecondOf(long utcMs) =>
        DateTimeOffset
            .FromUnixTimeMilliseconds(utcMs)
            .ToString("yyyy-MM-dd'T'HH:mm:ss'Z'", CultureInfo.InvariantCulture);

    /// <summary>The current game day, such as "2026-12-24".</summary>
    public string Day => GameDays.KeyAt(NowMs);

    /// <summary>
    /// The key that the current request has been given by the game, so that a repetition is recognised; empty without
    /// one.
    /// </summary>
    public string Wish { get; internal set; } = "";

    /// <summary>
    /// Whether the player counts as a developer: this account is marked as one, or the whole server is for developers.
    /// </summary>
    public bool IsDeveloper => _isForDevelopers || Get<AccountProfile>().isDeveloper;

    /// <summary>Whether this is a server for developers, where scores aren't serious.</summary>
    public bool IsOnTrial => _isForDevelopers;

    /// <summary>What this server sells for real money.</summary>
    public StoreMode Store { get; }

    /// <inheritdoc cref="ServerSettings.Contact"/>
    public string Contact { get; }

    /// <summary>Whether the account exists.</summary>
    internal bool IsKnown => Entries.Find(nameof(AccountProfile)) is not null;

    /// <summary>Which stored save the asking device has already seen.</summary>
    public SaveCopyMark AskingSave { get; internal set; } = new();

    public Content Content { get; }

    public Economy Economy => Content.Get<Economy>(Economy.ResourceName);

    internal IEntries Entries { get; }

    /// <summary>How many characters of answers were stored during this request.</summary>
    internal int KeptLength { get; private set; }

    /// <summary>The names of all records that this request has read so far.</summary>
    internal IReadOnlyCollection<string> Read => _records.Keys;

    /// <summary>
    /// The account's record of this type, or a new one. Changes to it are saved once the function has answered. Records
    /// are stored under the name of their class, so renaming one would lose the data of all players.
    /// </summary>
    public T Get<T>()
        where T : class, new()
    {
        string name = typeof(T).Name;
        if (_records.TryGetValue(name, out (object Record, string? Text) known))
            return (T)known.Record;
        string? text = Entries.Find(name);
        T record = text is null ? new T() : _json.Read<T>(text)!; // Only records are stored, never "null".
        _records.Add(name, (record, text));
        return record;
    }

    // The host's clock may be wrong for a while, by up to a year, and then be corrected. The methods below keep that
    // from harming anybody: BringBack corrects times in the future, LongestSince tells how long a song or a fight can
    // have lasted, IsLongOver what is old enough to delete whatever the clock says, and Turn keeps what belongs to a
    // day for the case that the day comes again. What must be deleted sooner uses SettledTime.

    /// <summary>
    /// Moves a time that lies in the future back to now: it was written while the clock was ahead. The record is stored
    /// at once, so this must come before the request changes anything in it. Then the correction stays even if the
    /// answer is a refusal, or each further request would start from another "now". Only a
    /// <see cref="RefusedException"/> undoes it, until the next request that is answered.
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
    /// The longest that something can have lasted, in milliseconds. The host's clock may have been set back meanwhile,
    /// and nobody must lose a reward by that.
    /// </summary>
    /// <param name="begunAt">What <see cref="NowMs"/> was when it began.</param>
    /// <param name="begunOn">What <see cref="HostNow"/> was then.</param>
    internal long LongestSince(long begunAt, HostTime begunOn)
    {
        long passed = NowMs - begunAt;
        // It began in the future: the clock was ahead then, and nobody knows by how much.
        if (passed < 0)
            return long.MaxValue;
        return begunOn.host == HostNow.host ? Math.Max(passed, HostNow.milliseconds - begunOn.milliseconds) : passed;
    }

    /// <summary>Whether something ended so long ago that it can be deleted. Before that it is only hidden.</summary>
    internal bool IsLongOver(long endMs) => endMs < NowMs - LongestErrorDays * GameDays.DayMs;

    /// <summary>
    /// Switches a record with one entry for each thing that was received from one day to another, as
    /// <see cref="PastDays"/> does it.
    /// </summary>
    /// <param name="had">What was received on the old day.</param>
    /// <returns>What was received on the new day before.</returns>
    internal Dictionary<string, T> Turn<T>(string what, string from, string to, Dictionary<string, T> had) =>
        Get<PastDays>().Turn(what, from, to, had.Count == 0 ? null : _json.Write(had)) is { } text
            ? _json.Read<Dictionary<string, T>>(text)! // The text was written by this method on an earlier day.
            : [];

    /// <summary>
    /// When the player did what the request tells of, in milliseconds since 1970. Without a line that was days ago.
    /// </summary>
    internal long MsOf(int secondsAgo) =>
        NowMs - Math.Clamp(secondsAgo * 1000L, 0, Economy.longestOfflineDays * GameDays.DayMs);

    /// <summary>
    /// The day on which a request may have been sent that doesn't say so. For a minute after midnight that is the old
    /// one.
    /// </summary>
    internal string DayOfSending => GameDays.KeyAt(NowMs - OnItsWayMs);

    /// <summary>
    /// When the player has claimed a gift of the day, in milliseconds since 1970. A claim from before midnight may
    /// arrive after it, and would use up the gift of the new day.
    /// </summary>
    /// <param name="takenOn">
    /// The day that the claim names, or a key that ends with it. Anything but the day that has just ended counts as
    /// today.
    /// </param>
    internal long ClaimedAt(string takenOn)
    {
        string before = DayOfSending;
        return before != Day && PlainOf(takenOn).EndsWith(PlainOf(before), StringComparison.Ordinal)
            ? NowMs - OnItsWayMs
            : NowMs;

        static string PlainOf(string day) => day.Replace("-", "", StringComparison.Ordinal);
    }

    /// <summary>The ranking board with this name.</summary>
    public Board Board(string name) => new(name, this);

    /// <summary>Stores an answer for as long as the game may ask for it again.</summary>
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
