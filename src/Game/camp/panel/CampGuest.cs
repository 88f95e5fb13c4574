using Engine;

/// <summary>A door that stands in the camp for a while: a raid, an event, a summon or an offer.</summary>
/// <param name="EndsAtUtcMs">By the server's clock; 0 for no end.</param>
public sealed record CampGuest(CampGuest.Kind Subject, string Title, Picture Icon, long EndsAtUtcMs, Action Open)
{
    /// <summary>In the order in which they stand.</summary>
    public enum Kind
    {
        Raid,
        Event,
        Summon,
        Offer,
    }

    /// <summary>Something waits behind it.</summary>
    public bool HasNews { get; init; }

    /// <summary>Never looked at: it says so in place of its time.</summary>
    public bool IsNew { get; init; }

    /// <summary>
    /// The day on which the player didn't want to be asked again, so that its time warns him; see
    /// <see cref="DailyResetPolicy.DayKey"/>.
    /// </summary>
    public string? SilencedOn { get; init; }

    /// <summary>Called whenever the camp shows it anew.</summary>
    public Action? Seen { get; init; }

    /// <summary>Called when its time is over while the camp shows it. Another may follow.</summary>
    public Action? Ended { get; init; }

    public bool HasEnded(long nowUtcMs) => EndsAtUtcMs > 0 && nowUtcMs >= EndsAtUtcMs;
}
