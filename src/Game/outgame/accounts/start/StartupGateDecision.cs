namespace OutGame.Boot;

/// <summary>Whether the game may start.</summary>
public enum StartupGateDecision
{
    Passed = 0,
    BlockedByMaintenance = 1,
    BlockedByForceUpdate = 2,

    /// <summary>Nobody knows. Whoever asked lets the player pass.</summary>
    FailedTransient = 3,
}
