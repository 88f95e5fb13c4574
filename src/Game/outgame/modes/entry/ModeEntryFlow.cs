using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// The way into a special mode: the price is paid, and the run begins. If the run can't begin, the price is given back.
/// Only one entry is under way at a time, whatever popups are closed and opened meanwhile.
/// </summary>
public sealed class ModeEntryFlow
{
    const float PatienceSeconds = 0.35f;

    public ModeEntryFlow() => Game.Current.Application.Quitting += UnsettledEntries.Leave;

    public bool IsUnderWay { get; private set; }

    /// <summary>An entry has begun or ended.</summary>
    public event Action? Changed;

    /// <returns>
    /// False when the run hasn't begun. Then the player has paid nothing, and was told why, unless another entry is
    /// under way.
    /// </returns>
    public async Task<bool> Enter(ModeEntryWish wish)
    {
        var told = new ModeEntryReport(wish);
        if (IsUnderWay)
            told.Busy();
        return await Alone(async () =>
        {
            using var wait = new SlowWait(PatienceSeconds);
            // The server must know of the stage that opened the mode, which may have been cleared a moment ago.
            if (wish.Price is KeyPrice)
                await DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid);
            // Keys of earlier entries may come back, and the player may need them.
            EventAttemptPendingStore.RetryDeferredV2RefundsAsync().Watch("giving back entries");
            EventAttemptPendingStore.RetryAbandonedV2RefundsAsync().Watch("settling entries of an earlier start");
            return await PayAndBegin(wish, told);
        });
    }

    /// <summary>
    /// For whoever pays in a way of his own: no other entry begins meanwhile. If one is under way already, nothing is
    /// paid, and the answer is null or false.
    /// </summary>
    public async Task<T?> Alone<T>(Func<Task<T>> pay)
    {
        if (IsUnderWay)
            return default;
        Mark(true);
        try
        {
            return await pay();
        }
        finally
        {
            Mark(false);
        }
    }

    static async Task<bool> PayAndBegin(ModeEntryWish wish, ModeEntryReport told)
    {
        if (!GameManager.Instance.CanStartSpecialModeFromLobby(wish.Mode, out string failure))
        {
            told.Locked();
            return Refuse(wish, failure);
        }
        EntryPrice price = wish.Price;
        // Whether a price in keys can be paid, the server knows better.
        if (price is CustomPrice { Shortage: { } shortage } custom)
        {
            told.TooDear(custom);
            return Refuse(wish, shortage);
        }
        (ModeFee? fee, string? refusal) = await price.Pay();
        if (fee is null)
        {
            told.Refused(refusal ?? "");
            Refusals.TellUnpaid(refusal);
            return false;
        }
        told.Paid();
        try
        {
            if (Begin(wish, fee, out failure))
                return true;
        }
        catch (Exception problem)
        {
            Log.Error($"[modes] {wish.Mode} could not begin", problem);
        }
        told.GivenBack();
        await fee.GiveBack();
        Forget();
        return Refuse(wish, failure);
    }

    static bool Begin(ModeEntryWish wish, ModeFee fee, out string failure)
    {
        // The player may have gone through the gate while the server was asked.
        GameManager game = GameManager.Instance;
        if (!game.CanStartSpecialModeFromLobby(wish.Mode, out failure))
            return false;
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        // Comes first: without the id of a charged entry, the start makes a new one for the refund.
        progress.pendingEventRefundAttemptId = fee.AttemptId ?? "";
        EventAttemptPendingStore.MarkV2RunStarted(fee.AttemptId);
        if (
            !wish.LayOut()
            || !game.TryStartSpecialModeFromLobby(wish.Mode, wish.Multiplier, wish.Level, fee.Key, fee.Keys)
        )
            return false;
        progress.currentEventAttemptId = fee.AttemptId ?? Tell(wish, fee);
        return true;
    }

    /// <summary>Tells the server of an entry that it hasn't charged.</summary>
    /// <returns>The id of the entry; empty for modes that tell the server in their own way.</returns>
    static string Tell(ModeEntryWish wish, ModeFee fee)
    {
        return SpecialMode.Of(wish.Mode) is { ClaimsByItself: true }
            ? ""
            : EventAttemptPendingStore.BeginNewAttempt(
                $"{wish.Mode}",
                wish.Level,
                wish.Multiplier,
                fee.Key,
                fee.Keys,
                wish.IsFree
            );
    }

    /// <summary>Removes the traces of a run that never began.</summary>
    static void Forget()
    {
        ProgressSave progress = SaveLoadDataManager.Instance.Progress;
        progress.selectedEventModeLevel = 0;
        progress.currentEventAttemptId = "";
        EmptyRun.ForgetRefund(progress);
    }

    /// <param name="why">A text or its key; empty when nobody knows.</param>
    static bool Refuse(ModeEntryWish wish, string why)
    {
        Log.Warning($"[modes] no way into {wish.Mode}: {why}");
        SystemMessages.Refuse(why.Length > 0 ? why : Refusals.Failed);
        return false;
    }

    void Mark(bool isUnderWay)
    {
        IsUnderWay = isUnderWay;
        Changed.Tell("modes");
    }
}
