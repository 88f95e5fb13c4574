using System.Collections;
using Engine;
using OutGame.Boot;

/// <summary>
/// Opens the daily gifts: the usual one, and Dudi's welcome board. The board opens at most once in each arrival, by
/// itself or after the usual gift was taken.
/// </summary>
public sealed class GiftSteps(GameManager game, InputHold hold, NewThings news)
{
    const float LongestAnswerSeconds = 15,
        LongestReadingSeconds = 120,
        LongestOpeningSeconds = 3,
        LongestVisitSeconds = 180,
        LongestDecisionSeconds = 5,
        BreathSeconds = 0.3f;

    Routine? _afterReward;
    bool _wasWelcomed,
        _wasDecisionAwaited;

    static IDailyGifts? Gifts => Game.Find<IDailyGifts>();
    static bool HasWelcome => PreloadSessionCache.Instance.DailyGiftDudiStatus is not null;
    static bool IsRewardOpen =>
        PopupCanvasManager.Instance.rewards.IsOnItsWay
        || PopupCanvasManager.Instance.FindPopup<RewardPopup>() is { IsOpen: true };
    bool IsRewardFollowed => _afterReward is { HasEnded: false };

    public void BeginArrival() => _wasWelcomed = false;

    public IEnumerator Co_CampEntryAttendanceStep(bool opensGift)
    {
        game.SetCampEntryPhase(GameManager.CampEntryPhase.EntryChecks);
        hold.ReleaseUnlessOfferOpens();
        if (!opensGift)
            yield break;
        if (Gifts is { } gifts && news.MayOpen)
        {
            yield return Co_WaitForDecision();
            yield return Wait.While(static () => NewThings.IsPlayerBusy);
            // Asked again, since a newcomer may have had a lesson meanwhile, which is enough.
            if (news.MayOpen)
                OpenAsDecided(gifts);
            if (gifts.IsOpen)
                news.NoteOpened();
            yield return Co_WaitUntilClosed(gifts);
            if (!IsRewardFollowed)
                yield return Co_Welcome(gifts);
            yield return Co_WaitUntilClosed(gifts);
        }
        // The hud may be gone by now, together with its scene.
        if (SaveLoadDataManager.Instance.UnlockDailyAttendanceCampIcon(save: true))
            FixedCanvasManager.InstanceOrNone?.RefreshCampPanelVisibility();
    }

    /// <summary>Opens Dudi's board. Called after the usual gift was taken.</summary>
    public void TryOpenDudiWelcomeAfterRewardPopupClosed(bool skipRewardPopupWait)
    {
        _afterReward?.Stop();
        if (Gifts is { } gifts)
            _afterReward = game.Run(Co_WelcomeAfterReward(gifts, waitsForReward: !skipRewardPopupWait));
    }

    /// <summary>
    /// Waits until the server has said whether a gift opens. The hero can walk meanwhile. Only the first arrival waits,
    /// since the answer is there at later ones.
    /// </summary>
    IEnumerator Co_WaitForDecision()
    {
        if (_wasDecisionAwaited || !IsUndecided())
            yield break;
        _wasDecisionAwaited = true;
        hold.Drop();
        yield return Wait.While(IsUndecided, LongestDecisionSeconds);

        static bool IsUndecided() => PreloadSessionCache.Instance.DailyGiftShouldAutoOpen is null && !HasWelcome;
    }

    /// <summary>Opens the gift if the server has said so. Its answer counts for one arrival.</summary>
    static void OpenAsDecided(IDailyGifts gifts)
    {
        PreloadSessionCache loaded = PreloadSessionCache.Instance;
        DailyService.DailyGiftStatus? status = loaded.DailyGiftStatus;
        loaded.ConsumeDailyGiftStatus();
        if (status is not null)
            gifts.OpenFromPreloadedStatus(status);
    }

    IEnumerator Co_WelcomeAfterReward(IDailyGifts gifts, bool waitsForReward)
    {
        // No popup is open between the gift and the board, so play has to be stopped here.
        object pause = new();
        game.StopPlay(pause);
        try
        {
            if (waitsForReward)
            {
                yield return Wait.While(() => !IsRewardOpen, LongestAnswerSeconds);
                yield return Wait.While(() => IsRewardOpen, LongestReadingSeconds);
            }
            yield return Co_Welcome(gifts);
        }
        finally
        {
            game.ResumePlay(pause);
        }
    }

    IEnumerator Co_Welcome(IDailyGifts gifts)
    {
        // On a slow line the usual gift may arrive after the hero has left for a run.
        bool hasLeft = game.CurrentState == GameManager.GameState.InRun;
        if (hasLeft || _wasWelcomed || !HasWelcome || !news.MayOpen)
            yield break;
        Task<bool> opened = gifts.TryAutoOpenWelcomePopupAsync(allowServerFallback: false);
        yield return Wait.Ended(opened, LongestAnswerSeconds);
        if (opened is not { IsCompletedSuccessfully: true, Result: true })
        {
            string why = opened.Exception?.GetBaseException().Message
                ?? (opened.IsCompleted ? "nothing to take" : "no answer");
            Log.Warning($"[CampEntry] Dudi's board stays shut: {why}");
            yield break;
        }
        _wasWelcomed = true;
        news.NoteOpened();
        yield return Wait.While(() => !gifts.IsWelcomeOpen, LongestOpeningSeconds);
        yield return Wait.RealSeconds(BreathSeconds);
        yield return Wait.While(() => gifts.IsWelcomeOpen, LongestReadingSeconds);
    }

    IEnumerator Co_WaitUntilClosed(IDailyGifts gifts)
    {
        object pause = new();
        game.StopPlay(pause);
        try
        {
            yield return Wait.While(
                () => IsRewardFollowed || gifts.IsOpen || gifts.IsWelcomeOpen || IsRewardOpen,
                LongestVisitSeconds
            );
        }
        finally
        {
            game.ResumePlay(pause);
        }
    }
}
