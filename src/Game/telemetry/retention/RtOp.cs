namespace OutGame.Analytics;

/// <summary>Something that a player wants to do.</summary>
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

    /// <summary>The account that played when it began. Later events of the same thing are told of that one.</summary>
    public int OwnerSeq { get; }

    /// <inheritdoc cref="OwnerSeq"/>
    public string? OwnerUid { get; }
}
