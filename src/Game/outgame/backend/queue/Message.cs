namespace OutGame.Backend;

/// <summary>
/// One kind of message that waits for the server: how it is sent, which count it changes, and what becomes of that
/// change if the server never takes it. Each kind has a class beside its subject, which its value in
/// <see cref="QueueItemType"/> names.
/// </summary>
public abstract class Message
{
    /// <summary>
    /// Whether it fetches a reward that the player was promised. He is asked to stay in his account until it is paid.
    /// </summary>
    public virtual bool IsClaim => false;

    /// <summary>
    /// Whether it is sent again and again, however often it fails. Others are given up after some tries.
    /// </summary>
    public virtual bool IsNeverGivenUp => false;

    /// <summary>
    /// Whether nothing else remembers what it tells. It then stays in the queue when the player leaves his account, and
    /// also while the disk refuses it.
    /// </summary>
    public virtual bool IsOnlyCopy => false;

    /// <summary>Whether it pays for a run. Messages after it may belong to that run, so they wait for it.</summary>
    public virtual bool BeginsRun => false;

    /// <summary>Whether it opens the next stage. The payment for a run there waits for it.</summary>
    public virtual bool OpensStage => false;

    /// <summary>Calls the server, and writes its answer into the save.</summary>
    public abstract Task<ExecuteResult> Send(QueueItem item, CancellationToken ct);

    /// <summary>
    /// Called when the message was given up, so that the server will never count what the game has counted already.
    /// Takes that back, or reads it anew.
    /// </summary>
    public abstract Task Undo(QueueItem item);

    /// <summary>
    /// Replaces old names in a new message by those that the server knows. False if it knows none like that.
    /// </summary>
    public virtual bool TryCorrect(QueueItem item) => true;

    /// <summary>
    /// The name of the count that it changes, as in <see cref="UntoldChanges"/>, and by how much. Null if it changes
    /// none, or if the message can't be read. A <see cref="CountMessage{T, TAnswer}"/> does all that follows from it.
    /// Any other kind calls <see cref="UntoldChanges.MarkTold"/> before it writes the answer, or the change is counted
    /// twice until the next answer.
    /// </summary>
    public virtual (string What, int Amount)? ChangeOf(QueueItem item) => null;

    /// <summary>
    /// The items that the player already sees as gained or spent, although the server hasn't said so.
    /// </summary>
    public virtual IEnumerable<ItemIDType> ShownOf(QueueItem item) => [];

    /// <summary>The id of the run that it belongs to; null if it belongs to none.</summary>
    public virtual string? RunOf(QueueItem item) => null;

    /// <summary>Says what it means for the message that the server refuses.</summary>
    public virtual ExecuteResult Judge(QueueItem item, BackendApiException refusal) =>
        refusal.Code == "INTERNAL" || refusal.IsAuthError ? ExecuteResult.Failed
        : IsForGood(refusal) ? ExecuteResult.Rejected
        : ExecuteResult.Retry;

    /// <summary>
    /// Waits for the server's answer, and says when it was asked. Whoever takes over a count from the answer hands that
    /// on, so that the answer replaces nothing newer.
    /// </summary>
    protected static async Task<(T Answer, ReadTicket Asked)> Hear<T>(Task<T> call)
    {
        ReadTicket asked = RewardSettlement.CaptureReadTicket();
        return (await call, asked);
    }

    /// <summary>Whether the server would refuse the same message again.</summary>
    protected virtual bool IsForGood(BackendApiException refusal) => refusal.IsForGood;
}
