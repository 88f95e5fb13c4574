using System.Collections;
using Engine;
using OutGame.Boot;

/// <summary>
/// The gifts of the day. Dudi's board comes once in an arrival: by itself, or right after the usual gift was taken.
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
        hold.Release();
        if (!opensGift)
            yield break;
        if (Gifts is { } gifts && news.MayOpen)
        {
            yield return Co_WaitForDecision();
            yield return Wait.While(static () => NewThings.IsPlayerBusy);
            OpenAsDecided(gifts);
            if (gifts.IsOpen)
                news.Open();
            yield return Co_WaitUntilClosed(gifts);
            if (!IsRewardFollowed)
                yield return Co_Welcome(gifts);
            yield return Co_WaitUntilClosed(gifts);
        }
        if (SaveLoadDataManager.Instance.UnlockDailyAttendanceCampIcon(save: true))
            FixedCanvasManager.InstanceOrNone?.RefreshCampPanelVisibility();
    }

    /// <summary>Called when the usual gift was taken.</summary>
    public void TryOpenDudiWelcomeAfterRewardPopupClosed(bool skipRewardPopupWait)
    {
        _afterReward?.Stop();
        if (Gifts is { } gifts)
            _afterReward = game.Run(Co_WelcomeAfterReward(gifts, waitsForReward: !skipRewardPopupWait));
    }

    /// <summary>
    /// Who has played before is in the camp sooner than the server's answer. He walks about meanwhile, and only once:
    /// later arrivals wait for nothing.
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

    /// <summary>What the title has decided counts once, also when it was a no.</summary>
    static void OpenAsDecided(IDailyGifts gifts)
    {
        PreloadSessionCache loaded = PreloadSessionCache.Instance;
        bool? opens = loaded.DailyGiftShouldAutoOpen;
        DailyService.DailyGiftStatus? status = loaded.DailyGiftStatus;
        if (opens is null)
            return;
        loaded.ConsumeDailyGiftStatus();
        if (opens.Value && status is not null)
            gifts.OpenFromPreloadedStatus(status);
    }

    IEnumerator Co_WelcomeAfterReward(IDailyGifts gifts, bool waitsForReward)
    {
        // Between two popups nothing else would stop play.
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
        if (_wasWelcomed || !HasWelcome || !news.MayOpen)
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
        news.Open();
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
