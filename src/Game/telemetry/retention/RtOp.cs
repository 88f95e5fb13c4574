namespace OutGame.Analytics;

/// <summary>Something that a player wants to do. Whoever gets none may pass it on all the same.</summary>
public sealed class RtOp
{
    internal RtOp(
        string opId,
        string action,
        string? targetId,
        string? runId,
        long startedMonoMs,
        int ownerSeq,
        string? ownerUid
    )
    {
        OpId = opId;
        Action = action;
        TargetId = targetId;
        RunId = runId;
        StartedMonoMs = startedMonoMs;
        OwnerSeq = ownerSeq;
        OwnerUid = ownerUid;
    }

    public string OpId { get; }
    public string Action { get; }
    public string? TargetId { get; }
    public string? RunId { get; }
    public long StartedMonoMs { get; }

    /// <summary>Whose it was when it began, and stays.</summary>
    public int OwnerSeq { get; }

    /// <inheritdoc cref="OwnerSeq"/>
    public string? OwnerUid { get; }
}
