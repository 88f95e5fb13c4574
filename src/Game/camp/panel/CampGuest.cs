using Engine;

/// <summary>A door that stands in the camp for a while: a raid, an event, a summon or an offer.</summary>
/// <param name="EndsAtUtcMs">By the server's clock; 0 for no end.</param>
public sealed record CampGuest(CampGuest.Kind Subject, string Title, Picture Icon, long EndsAtUtcMs, Action Open)
{
    /// <summary>In the order in which they stand.</summary>
    public enum Kind { Raid, Event, Summon, Offer }

    /// <summary>Something waits behind it.</summary>
    public bool HasNews { get; init; }

    /// <summary>Never looked at: it says so in place of its time.</summary>
    public bool IsNew { get; init; }

    /// <summary>The player doesn't want to be asked again today, so that its time warns him.</summary>
    public bool IsReminder { get; init; }

    public bool HasEnded(long nowUtcMs) => EndsAtUtcMs > 0 && nowUtcMs >= EndsAtUtcMs;
}
