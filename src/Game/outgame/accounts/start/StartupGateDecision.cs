namespace OutGame.Boot;

/// <summary>Whether the game may start.</summary>
public enum StartupGateDecision
{
    Passed = 0,
    BlockedByMaintenance = 1,
    BlockedByForceUpdate = 2,

    /// <summary>
    /// The gate could not be asked, which keeps nobody out. Or the title could not be loaded, which does.
    /// </summary>
    FailedTransient = 3,
}
