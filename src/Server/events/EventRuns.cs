namespace Server;

/// <summary>Runs and songs of an account that counted for an event.</summary>
sealed class EventRuns
{
    public const int LongestId = 100;

    /// <summary>Nobody plays more runs in the days for which a device may be without a line.</summary>
    const int Remembered = 300;

    public List<EventRun> runs = [];
    public string songDay = "";
    public int songsPaid;

    public EventRun? Find(GenericEventRequest asked) =>
        runs.Find(run => run.id == asked.runId && run.eventId == asked.eventId);

    public EventRun Open(GenericEventRequest asked, long nowMs)
    {
        var run = new EventRun
        {
            id = asked.runId,
            eventId = asked.eventId,
            begunAt = nowMs,
            mode = asked.trackParticipation ? asked.modeId : "",
            song = asked.moonFestival?.songId ?? "",
            difficulty = asked.moonFestival?.difficulty ?? 0,
        };
        runs.Add(run);
        if (runs.Count > Remembered)
            runs.Remove(runs.Find(static old => old.isSettled) ?? runs[0]);
        return run;
    }

    /// <summary>What songs have brought today.</summary>
    public int SongsToday(Account account)
    {
        if (songDay != account.Day)
        {
            songsPaid = account.Get<PastDays>().Turn("songs", songDay, account.Day, songsPaid);
            songDay = account.Day;
        }
        return songsPaid;
    }

    public void PaySong(Account account, int amount) => songsPaid = SongsToday(account) + amount;
}

sealed class EventRun
{
    public string id = "",
        eventId = "";

    /// <summary>In milliseconds since 1970.</summary>
    public long begunAt;

    /// <summary>Empty for a run that earns nothing but what foes drop.</summary>
    public string mode = "";

    /// <summary>Empty for a run through rooms.</summary>
    public string song = "";
    public int difficulty;
    public bool isSettled;
    public int paidForSong;
    public int paidForDrops;
}
