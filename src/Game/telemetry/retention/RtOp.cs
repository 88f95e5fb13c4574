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

    /// <summary>
    /// Who played when the action began, as a number that grows with each account that comes and each that goes. Later
    /// events of the action are told of the same account.
    /// </summary>
    public int OwnerSeq { get; }

    /// <summary>The id of that account; null when nobody was signed in.</summary>
    public string? OwnerUid { get; }
}
