using System.Collections;
using Audio.BGM;
using Engine;
using static EventAttemptPendingStore;

/// <summary>
/// What follows when a special mode is won. The player reads his rewards and confirms them; then the server pays, and
/// the hero goes home. Until he has confirmed, the mode's clock runs on and can still take the victory away.
/// </summary>
public sealed class ModeVictory(GameManager game)
{
    const int Tries = 2;
    const float LongestSyncSeconds = 8;

    /// <summary>
    /// The entry that the server pays for. Null until the result is shown, and in modes for which it pays nothing.
    /// </summary>
    PendingEventAttempt? _entry;

    public bool IsAwaitingConfirm { get; private set; }

    /// <summary>Wins the mode. False when this isn't the end of it, or the run has ended before.</summary>
    public bool TryTake()
    {
        if (game.CurrentState != GameManager.GameState.InRun)
            return false;
        GameModeType mode = SaveLoadDataManager.Instance.CurrentGameMode;
        bool isWon = mode switch
        {
            GameModeType.Normal or GameModeType.Tutorial => false,
            GameModeType.Classic => StageManager.Instance.IsLastSegment,
            GameModeType.TrialOfBlasphemer => game.CurrentRoom is { IsWaveBossRoom: true },
            _ => true,
        };
        return isWon && game.RunEnd.TryEnd($"EventModeClear:{mode}", Co_Show(mode));
    }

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
        TransitionCanvasManager.Instance.JustHideResultUI();
        Log.Info("[run] a victory was taken away before it was confirmed");
        return true;
    }

    IEnumerator Co_Show(GameModeType mode)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        StageManager stages = StageManager.Instance;
        BorderBlockadePartyRuntime.End();
        _entry = null;
        IsAwaitingConfirm = true;
        game.BroadcastRoomExit(game.CurrentRoom?.roomData);
        RunSettlement.Begin("clear");
        List<RewardPopup.RewardItemData> shown = [];
        RaidResult.Shown? score = null;
        if (mode == GameModeType.BorderBlockade)
            yield return RaidResult.Co_Settle(cleared: true, settled => score = settled);
        else if (save.Progress.classicRun is { } run && ChallengeChapterRuntime.IsAdditionalChapter(run))
            yield return game.Classic.Co_SettleChapter(run, isWon: true, shown);
        else if (mode == GameModeType.TrialOfBlasphemer)
            yield return Co_SettleWaves(save, shown);
        else
            shown = RunRewards.Build(RunOutcome.Capture(save, stages, isVictory: true), stages);
        if (!IsAwaitingConfirm)
            yield break;
        _entry = ModeRun.EnsureEntry(save, mode);
        // From here on the victory counts, even if the game is closed before the player confirms it.
        MarkCleared(_entry);
        Bgm.Raise(BgmEvent.HpRecovered);
        Bgm.Raise(BgmEvent.StageCleared);
        TransitionCanvasManager covers = TransitionCanvasManager.Instance;
        // Both results read the run at once, so it may be forgotten after these calls, but not before.
        if (score is not null)
            score.ShowUnder(covers, Confirm);
        else
            covers.ShowResultWithTransition(
                isVictory: true,
                shown,
                null,
                onConfirm: Confirm,
                boardSnapshot: TransitionCanvasManager.CaptureResultBoardFromBingoManager()
            );
        ModeRun.Forget(game, save);
    }

    /// <summary>A claim without an answer is sent again when the screen of the waves opens.</summary>
    IEnumerator Co_SettleWaves(SaveLoadDataManager save, List<RewardPopup.RewardItemData> shown)
    {
        if (!game.Counts || save.ActiveRun.runId.Length == 0)
            yield break;
        using var wait = new SlowWait(SlowWait.UsualSeconds);
        Task<WaveModeClaimResponse?> claim = WaveModeProgressService.ClaimClearAsync(
            new()
            {
                claimId = "wave:" + save.ActiveRun.runId,
                chapterId = save.Progress.selectedWaveModeChapterId,
                challengeLevel = save.Progress.selectedEventModeLevel,
                markCleared = true,
            }
        );
        yield return claim;
        if (claim.IsCompletedSuccessfully)
            shown.AddRange(WaveModeProgressService.GetDisplayRewards(claim.Result));
    }

    void Confirm()
    {
        if (!IsAwaitingConfirm)
            return;
        IsAwaitingConfirm = false;
        // In the old challenge the result stays on the screen until the server has paid for all forty floors.
        if (_entry is { IsClassic: true })
            game.Run(Co_GoHome());
        else
            TransitionCanvasManager.Instance.HideResultUnderCircle(() => game.Run(Co_GoHome()), returnToCamp: true);
    }

    IEnumerator Co_GoHome()
    {
        bool isPaid = true;
        using (new SlowWait(SlowWait.UsualSeconds))
        {
            if (_entry is { } entry)
                yield return Co_Claim(entry, paid => isPaid = paid);
            if (isPaid)
            {
                Task reading = PersistentItemManager.Instance.SyncInventoryAsync(forceRefresh: true);
                yield return Wait.Ended(reading, LongestSyncSeconds);
            }
        }
        if (!isPaid)
            yield break;
        SaveLoadDataManager.Instance.MarkPendingCollectionInventoryPin();
        if (_entry is { IsClassic: true })
            TransitionCanvasManager.Instance.HideResultUnderCircle(() => ModeRun.GoHome(game), returnToCamp: true);
        else
            ModeRun.GoHome(game);
    }

    /// <summary>
    /// Asks the server to pay. Only the old challenge waits until it has; the rewards of other modes may come later.
    /// </summary>
    /// <param name="ended">Gets false when the hero can't go home, since the game begins anew.</param>
    static IEnumerator Co_Claim(PendingEventAttempt entry, Action<bool> ended)
    {
        ConnectionNotices notices = PopupCanvasManager.Instance.connection;
        int floor = entry.IsClassic ? EventModeData.ClassicCheckpointFullClearFloor : 0;
        while (true)
        {
            Task<ClaimResult> claim = TryClaimAsync(entry, isWon: true, floor, Tries);
            yield return claim;
            ClaimOutcome outcome = claim.IsCompletedSuccessfully ? claim.Result.Outcome : ClaimOutcome.Owed;
            if (outcome == ClaimOutcome.Paid || !entry.IsClassic)
            {
                ended(true);
                yield break;
            }
            Log.Warning("[ClassicClaim] clear not settled; keeping result and pending attempt for reconnect.");
            if (outcome != ClaimOutcome.Owed)
            {
                notices.ShowDisconnectAndRestart("classic_claim_terminal_without_reward");
                break;
            }
            bool isWanted = false;
            yield return notices.Co_AskAgain("RunLifecycle.ClassicClearClaim", "classic_claim_watchdog", () =>
                isWanted = true
            );
            if (!isWanted)
                break;
        }
        ended(false);
    }
}
