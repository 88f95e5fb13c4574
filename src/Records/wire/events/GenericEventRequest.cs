/// <summary>Whatever is asked about an event: each function reads what it needs.</summary>
public sealed class GenericEventRequest
{
    public string appVersion = "";
    public string eventId = "";

    /// <summary>An <see cref="EventRewardKind"/>.</summary>
    public string rewardKind = "";

    /// <summary>The day on which the player has claimed it, since midnight may come before the request.</summary>
    public string takenOn = "";
    public string idempotencyKey = "";
    public string modeId = "";
    public string runId = "";

    /// <summary>An <see cref="EventRunEnd"/>.</summary>
    public string reason = "";
    public int dropCount;
    public bool trackParticipation;
    public int score;

    /// <summary>Sent only when a song begins.</summary>
    public MoonFestivalStart? moonFestival;

    /// <summary>Sent only when a song was played.</summary>
    public MoonFestivalResult? moonFestivalResult;
}

/// <summary>A song that begins.</summary>
public sealed class MoonFestivalStart
{
    public string songId = "";
    public int difficulty;
}

/// <summary>A song that was played.</summary>
public sealed class MoonFestivalResult
{
    /// <summary>In seconds.</summary>
    public double elapsed;
}
