namespace Server;

/// <summary>The account's runs and songs that count for an event.</summary>
sealed class EventRuns
{
    public const int LongestId = 100;

    /// <summary>How many runs are stored, which is more than anybody plays while a device may be offline.</summary>
    const int Remembered = 300;

    public List<EventRun> runs = [];
    public string songDay = "";
    public int songsPaid;

    public EventRun? Find(GenericEventRequest asked) =>
        runs.Find(run => run.id == asked.runId && run.eventId == asked.eventId);

    public EventRun Open(GenericEventRequest asked, Account account)
    {
        var run = new EventRun
        {
            id = asked.runId,
            eventId = asked.eventId,
            begunAt = account.NowMs,
            begunOn = account.HostNow,
            mode = asked.trackParticipation ? asked.modeId : "",
            song = asked.moonFestival?.songId ?? "",
            difficulty = asked.moonFestival?.difficulty ?? 0,
        };
        runs.Add(run);
        if (runs.Count > Remembered)
            runs.Remove(runs.Find(static old => old.isSettled) ?? runs[0]);
        return run;
    }

    /// <summary>How many coins songs have earned on that day.</summary>
    public int SongsOn(Account account, string day)
    {
        if (songDay != day)
        {
            songsPaid = account.Get<PastDays>().Turn("songs", songDay, day, songsPaid);
            songDay = day;
        }
        return songsPaid;
    }

    public void PaySong(Account account, string day, int amount) => songsPaid = SongsOn(account, day) + amount;
}

sealed class EventRun
{
    public string id = "",
        eventId = "";

    /// <summary>In milliseconds since 1970.</summary>
    public long begunAt;
    public HostTime begunOn = new();

    /// <summary>The mode that was played; empty if the run counts only for dropped coins.</summary>
    public string mode = "";

    /// <summary>The song that was played; empty for an ordinary run.</summary>
    public string song = "";
    public int difficulty;
    public bool isSettled;
    public int paidForSong;
    public int paidForDrops;

    /// <summary>Pays coins by the day on which the run began, as <see cref="PastDays.Pay"/> does it.</summary>
    /// <param name="pay">Pays what the given day allows of the given number, and returns how many that were.</param>
    public int Pay(Account account, EventRound round, int earned, Func<string, int, int> pay) =>
        PastDays.Pay(account, begunAt, earned, (ms, left) => round.IsPaying(ms) ? pay(GameDays.KeyAt(ms), left) : 0);
}
