/*
 * Keeps what was known when a wait began, so that its end can be told with the same values. Only
 * Ended changes later, and only code of this assembly can create a wait or set that flag.
 */
namespace OutGame.Analytics;

/// <summary>Something for which a player has to wait, and sees it.</summary>
public sealed class RtWait
{
    internal RtWait(
        string? opId,
        string action,
        string surface,
        string visitId,
        int retryNo,
        long startedMonoMs,
        int ownerSeq,
        string? ownerUid
    )
    {
        OpId = opId;
        Action = action;
        Surface = surface;
        VisitId = visitId;
        RetryNo = retryNo;
        StartedMonoMs = startedMonoMs;
        OwnerSeq = ownerSeq;
        OwnerUid = ownerUid;
    }

    /// <summary>
    /// Null for a wait that belongs to no RtOp.
    /// </summary>
    public string? OpId { get; }
    public string Action { get; }
    public string Surface { get; }
    public string VisitId { get; }
    public int RetryNo { get; }
    public long StartedMonoMs { get; }

    /// <inheritdoc cref="RtOp.OwnerSeq"/>
    public int OwnerSeq { get; }

    /// <inheritdoc cref="RtOp.OwnerUid"/>
    public string? OwnerUid { get; }

    /// <summary>
    /// False from the start, as the constructor doesn't set it.
    /// </summary>
    public bool Ended { get; internal set; }
}
