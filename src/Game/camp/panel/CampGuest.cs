using Engine;

/// <summary>Something that has a door in the camp only for a while: a raid, an event, a summon or an offer.</summary>
/// <param name="EndsAtUtcMs">By the server's clock; 0 for no end.</param>
public sealed record CampGuest(CampGuest.Kind Subject, string Title, Picture Icon, long EndsAtUtcMs, Action Open)
{
    /// <summary>The kinds of guests, in the order of their doors.</summary>
    public enum Kind
    {
        Raid,
        Event,
        Summon,
        Offer,
    }

    /// <summary>Whether the door has a dot.</summary>
    public bool HasNews { get; init; }

    /// <summary>
    /// Whether the player has never looked at it. Then the door says "new" instead of the time left.
    /// </summary>
    public bool IsNew { get; init; }

    /// <summary>
    /// The day for which the player has asked not to be shown this again; see <see cref="DailyResetPolicy.DayKey"/>. On
    /// that day only the door reminds him: the time left has a warning colour.
    /// </summary>
    public string? SilencedOn { get; init; }

    /// <summary>Called whenever the camp shows the guest anew.</summary>
    public Action? Seen { get; init; }

    /// <summary>Called when the door goes because the time is over. Another guest may follow.</summary>
    public Action? Ended { get; init; }

    public bool HasEnded(long nowUtcMs) => EndsAtUtcMs > 0 && nowUtcMs >= EndsAtUtcMs;
}
