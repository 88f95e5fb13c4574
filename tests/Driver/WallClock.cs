using Engine;

/// <summary>Moves with the game, and further when a test sets it.</summary>
public sealed class WallClock(DateTimeOffset begin) : TimeProvider
{
    /// <summary>Noon of a day on which the border has to be held.</summary>
    public static DateTimeOffset SomeDay =>
        GameDriver.SharedContent.Get<RaidRules>(RaidRules.ResourceName).Begin.AddDays(5.5);

    public Game? Game { get; set; }
    public DateTimeOffset Now { get; set; } = begin;
    public TimeSpan AheadOfUtc { get; set; }
    public override TimeZoneInfo LocalTimeZone =>
        AheadOfUtc == default
            ? TimeZoneInfo.Utc
            : TimeZoneInfo.CreateCustomTimeZone("here", AheadOfUtc, "here", "here");

    public override DateTimeOffset GetUtcNow() => Now.AddSeconds(Game?.Clock.RealTime ?? 0);
}
