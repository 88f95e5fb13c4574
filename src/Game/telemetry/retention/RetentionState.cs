namespace OutGame.Analytics;

/// <summary>What <see cref="RetentionTelemetry"/> remembers, from the start of the program to its end.</summary>
public sealed class RetentionState
{
    internal RetentionTelemetryCore? Core;

    /// <summary>The run whose beginning was told last.</summary>
    internal string? RunId;

    internal long RunStartMs;

    // The last snapshot, which is told once for each visit and then only when it has changed.
    internal string? SnapshotId,
        Fingerprint,
        SnapshotVisitId;

    // Actions that aren't settled: a purchase until its message has a key, an entry until its run begins.
    internal RtOp? PendingAstraOp,
        PendingEntryOp;

    internal RtWait? LoginWait,
        CampLoadWait,
        SettleWait;

    /// <summary>Called when another account plays. Nothing of the last one may get into its events.</summary>
    internal void ForgetOwner()
    {
        PendingAstraOp = null;
        PendingEntryOp = null;
        SnapshotId = null;
        Fingerprint = null;
        SnapshotVisitId = null;
    }
}
