using Engine;
using OutGame.Analytics;
using OutGame.Auth;
using static OutGame.Backend.RewardSettlement;

namespace OutGame.Backend;

/// <summary>
/// Claims a reward that the player usually sees as paid already. Each kind has a method Of, which makes a claim for
/// <see cref="RewardClaim"/>, and says three things: how the server is asked, what its answer changes, and how the
/// screens learn that a refused reward can be taken again.
/// </summary>
/// <typeparam name="T">
/// What the message carries. If it has a field `previewRewards`, screens add these to what the player owns until the
/// server has answered.
/// </typeparam>
public abstract class ClaimMessage<T, TAnswer> : MessageWith<T>
    where T : class
    where TAnswer : class
{
    public sealed override bool IsClaim => true;

    protected static PendingClaims Claims => Game.Own<PendingClaims>();

    public sealed override IEnumerable<ItemIDType> ShownOf(QueueItem item) => Claims.ShownOf(item);

    /// <summary>The player doesn't get the reward that he was shown.</summary>
    public sealed override Task Undo(QueueItem item)
    {
        bool isUnanswered = Claims.End(item, isPaid: false);
        if (IsOfWhoPlays(item))
        {
            // The reward may have been paid all the same, and counts that the server has told meanwhile were ignored.
            if (isUnanswered)
                RecoverAuthority(UntoldOf(item, []));
            Reread(item);
        }
        Claims.Tell();
        return Task.CompletedTask;
    }

    /// <summary>
    /// Replaces what the player was shown by the server's answer, and ends the claim by Finish.
    /// </summary>
    /// <param name="asked">When the server was asked, so that the answer replaces nothing newer.</param>
    public abstract ClaimVerdict Settle(QueueItem item, TAnswer answer, ReadTicket asked);

    /// <summary>Calls the server, with the key of the item.</summary>
    protected abstract Task<TAnswer> Ask(QueueItem item, T said, CancellationToken ct);

    /// <summary>
    /// Finds out whether the reward can be taken again, since it is still shown as taken. Its counts are no concern
    /// here.
    /// </summary>
    protected abstract void Reread(QueueItem item);

    /// <summary>What the statistics hear of an answer that pays or refuses. Null for nothing.</summary>
    protected virtual ClaimReport? ReportOf(T said, TAnswer answer) => null;

    protected override async Task<ExecuteResult> Send(QueueItem item, T said, CancellationToken ct)
    {
        (TAnswer answer, ReadTicket asked) = await Hear(Ask(item, said, ct));
        return Conclude(item, Settle(item, answer, asked), ReportOf(said, answer));
    }

    protected static ExecuteResult Conclude(QueueItem item, ClaimVerdict verdict, ClaimReport? report)
    {
        if (verdict is ClaimVerdict.Committed or ClaimVerdict.Rejected)
            report?.Tell(item.uid, isGranted: verdict == ClaimVerdict.Committed);
        return verdict switch
        {
            ClaimVerdict.Rejected => ExecuteResult.DeadLetter,
            ClaimVerdict.Retry => ExecuteResult.Retry,
            _ => ExecuteResult.Success,
        };
    }

    // For Settle.

    protected static ClaimVerdict VerdictOf(bool isGranted, bool isRepeated) =>
        !isGranted ? ClaimVerdict.Rejected
        : isRepeated ? ClaimVerdict.AlreadyDone
        : ClaimVerdict.Committed;

    /// <summary>
    /// The server has accepted the claim but paid nothing, so it doesn't know yet what the player has achieved. The
    /// claim stays in the queue and is sent again.
    /// </summary>
    protected static ClaimVerdict WaitForProgress(QueueItem item)
    {
        Log.Warning(
            $"[claims] {item.type} {DurableOutboundQueue.ShortKey(item.idempotencyKey)} was accepted "
                + "and paid nothing. It is sent again."
        );
        Claims.Tell();
        return ClaimVerdict.Retry;
    }

    /// <summary>
    /// Ends the claim, and writes its rewards. If they weren't paid just now, or a newer count is known, their counts
    /// are read instead.
    /// </summary>
    /// <param name="rewards">What the answer tells of them.</param>
    /// <param name="then">Writes whatever else the answer says.</param>
    protected static ClaimVerdict Finish(
        QueueItem item,
        ClaimVerdict verdict,
        List<Entry> rewards,
        ReadTicket asked,
        Action? then = null
    ) => Finish(item, verdict, Payment(item, verdict, rewards, asked) + then);

    /// <summary>
    /// Ends the claim. The order matters: first the claim is forgotten, so that no screen adds its reward to a balance
    /// that already contains it; then the true counts are written; and then the screens are told, only once.
    /// </summary>
    /// <param name="write">Writes the answer. Not called if another account is playing by now.</param>
    protected static ClaimVerdict Finish(QueueItem item, ClaimVerdict verdict, Action write)
    {
        Claims.End(item, isPaid: verdict != ClaimVerdict.Rejected);
        try
        {
            if (IsOfWhoPlays(item))
                write();
        }
        catch
        {
            // Perhaps only half of it is written, and nothing else would correct the rest: the claim is gone.
            RecoverAuthority(ReplayRecoveryDomains);
            throw;
        }
        finally
        {
            Claims.Tell();
        }
        return verdict;
    }

    /// <summary>
    /// Prepares the writing of the rewards, for a <see cref="Finish(QueueItem, ClaimVerdict, Action)"/> that doesn't
    /// always write them. Whether a newer count is known is checked at once, because ending the claim already marks
    /// some counts as new.
    /// </summary>
    protected static Action Payment(QueueItem item, ClaimVerdict verdict, List<Entry> rewards, ReadTicket asked)
    {
        bool isOld = verdict != ClaimVerdict.Committed || IsOvertaken(rewards, asked);
        return () =>
        {
            ApplyConfirmed(rewards, freshGrant: !isOld);
            RecoverAuthority(UntoldOf(item, rewards));
        };
    }

    /// <summary>
    /// Where the rewards are kept that the player was shown, but that the answer doesn't mention. Those counts are in
    /// doubt.
    /// </summary>
    protected static Domain UntoldOf(QueueItem item, List<Entry> told) =>
        DomainsOf([
            .. From(PendingClaims.PromisedBy(item))
                .Where(shown => !told.Exists(reward => reward.ItemId == shown.ItemId)),
        ]);

    /// <summary>
    /// Reads something that nobody waits for. If that fails, the next screen that needs it reads it.
    /// </summary>
    protected static void Try(Func<Task> read)
    {
        _ = Begin();

        async Task Begin()
        {
            try
            {
                await read();
            }
            catch (Exception problem)
            {
                Log.Info($"[claims] nothing could be read: {problem.GetType().Name}: {problem.Message}");
            }
        }
    }

    static bool IsOfWhoPlays(QueueItem item) => item.uid == AuthRuntimeContext.Uid;
}
