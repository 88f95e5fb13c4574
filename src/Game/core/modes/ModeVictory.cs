using System.Collections;
using Audio.BGM;
using Engine;
using static EventAttemptPendingStore;

/// <summary>
/// What follows when a special mode is won. The player reads his rewards and confirms them; then the server pays, and
/// the hero goes home. Until he has confirmed them, <see cref="ModeDefeat"/> can still take the victory away, unless
/// the mode has claimed it by itself.
/// </summary>
public sealed class ModeVictory(GameManager game)
{
    /// <summary>How often the server is asked to pay when an answer gets lost.</summary>
    internal const int Tries = 2;

    /// <summary>
    /// The entry that the server pays for. Null until the result is shown, and in modes for which it pays nothing.
    /// </summary>
    PendingEventAttempt? _entry;

    public bool IsAwaitingConfirm { get; private set; }

    /// <summary>Wins the mode. False when this isn't the end of it, or the run has ended before.</summary>
    public bool TryTake() =>
        game.Mode is { } mode && mode.IsWon() && game.RunEnd.TryEnd($"EventModeClear:{mode.Type}", Co_Show(mode));

    public void Forget() => IsAwaitingConfirm = false;

    /// <summary>
    /// Takes the victory away, since the player has given up or was too slow. What he has paid comes back instead.
    /// False when there is no victory that he could still lose.
    /// </summary>
    public bool TryCancel()
    {
        if (!IsAwaitingConfirm)
            return false;
        if (_entry is { } entry)
            MarkLost(entry.attemptId);
        game.RunEnd.Forget();
        TransitionCanvasManager.Instance.Results.HideAlone();
        Log.Info("[run] a victory was taken away before it was confirmed");
        return true;
    }

    IEnumerator Co_Show(SpecialMode mode)
    {
        _entry = null;
        IsAwaitingConfirm = true;
        game.BroadcastRoomExit(game.CurrentRoom?.roomData);
        RunSettlement.Begin("clear");
        var result = new ModeResult();
        using (new SlowWait(SlowWait.UsualSeconds))
            yield return mode.Co_Pay(result);
        if (!IsAwaitingConfirm)
            yield break;
        _entry = mode.FindEntry();
        // From here on the victory counts, even if the game is closed before the player confirms it.
        MarkCleared(_entry);
        Bgm.Raise(BgmEvent.HpRecovered);
        Bgm.Raise(BgmEvent.StageCleared);
        // The result reads the run at once, so the run is closed only afterwards.
        result.Show(game, isVictory: true, () => Confirm(mode));
        game.RunEnd.Close(isVictory: true);
    }

    void Confirm(SpecialMode mode)
    {
        if (!IsAwaitingConfirm)
            return;
        IsAwaitingConfirm = false;
        if (_entry is not null && mode.IsPaidUnderResult)
            game.Run(Co_Claim(mode, () => Hide(mode.GoHome)));
        else
            Hide(() => game.Run(Co_Claim(mode, mode.GoHome)));

        static void Hide(Action then) =>
            TransitionCanvasManager.Instance.Results.HideUnderCover(then, returnToCamp: true);
    }

    /// <param name="goHome">Not called when the game begins anew instead.</param>
    IEnumerator Co_Claim(SpecialMode mode, Action goHome)
    {
        bool isPaid = true;
        // For both answers together, since he may be waiting behind a closed cover.
        Wait longest = Wait.RealSeconds(ModeResult.LongestWaitSeconds);
        using (new SlowWait(SlowWait.UsualSeconds))
        {
            if (_entry is { } entry)
                yield return mode.Co_Claim(entry, paid => isPaid = paid);
            if (!isPaid)
                yield break;
            Task reading = PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);
            yield return Wait.Until(() => reading.IsCompleted || longest.HasEnded);
        }
        SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();
        goHome();
    }
}
