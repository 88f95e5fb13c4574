namespace OutGame.Analytics;

/// <summary>What became of an event. Callers need not look.</summary>
public enum RtEmitOutcome
{
    Sent = 0,

    /// <summary>The event isn't collected: the account is too old, or nobody is signed in.</summary>
    Gated = 1,

    Duplicate = 2,

    /// <summary>The session has told too many events.</summary>
    Dropped = 3,

    Invalid = 4,
    Unavailable = 5,
}
