namespace OutGame.Analytics;

/// <summary>What became of an event. Callers need not look.</summary>
public enum RtEmitOutcome
{
    Sent = 0,

    /// <summary>Nobody collects it: the account is too old, or nobody plays.</summary>
    Gated = 1,

    Duplicate = 2,

    /// <summary>There were too many in this session.</summary>
    Dropped = 3,

    Invalid = 4,
    Unavailable = 5,
}
