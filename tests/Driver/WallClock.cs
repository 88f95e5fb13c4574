using Engine;

/// <summary>Moves with the game that it follows, if any, and further when a test sets it.</summary>
/// <param name="begin">Left out, it is the first day of 2026.</param>
public sealed class WallClock(DateTimeOffset? begin = null) : TimeProvider
{
    /// <summary>Noon of a day on which there is a raid.</summary>
    public static DateTimeOffset SomeDay =>
        GameDriver.SharedContent.Get<RaidRules>(RaidRules.ResourceName).Begin.AddDays(5.5);

    public Game? Game { get; set; }

    /// <summary>The time at which the followed game begins.</summary>
    public DateTimeOffset Begin { get; set; } = begin ?? new(2026, 1, 1, 0, 0, 0, TimeSpan.Zero);
    public TimeSpan AheadOfUtc { get; set; }
    public override TimeZoneInfo LocalTimeZone =>
        AheadOfUtc == default
            ? TimeZoneInfo.Utc
            : TimeZoneInfo.CreateCustomTimeZone("here", AheadOfUtc, "here", "here");

    /// <summary>Goes on from here with another game.</summary>
    public void Follow(Game game)
    {
        Begin = GetUtcNow();
        Game = game;
    }

    public override DateTimeOffset GetUtcNow() => Begin.AddSeconds(Game?.Clock.RealTime ?? 0);
}
