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
        _wasDecided;

    static IDailyGifts? Gifts => Game.Find<IDailyGifts>();
    static bool HasWelcome => PreloadSessionCache.Instance.DailyGiftDudiStatus is not null;
    static bool IsRewardOpen =>
        PopupCanvasManager.Instance.rewards.IsOnItsWay
        || PopupCanvasManager.Instance.FindPopup<RewardPopup>() is { IsOpen: true };

    /// <summary>
    /// Whether the server still has to say if a gift opens. Only the first arrival waits for that, since the answer is
    /// there at later ones.
    /// </summary>
    bool IsUndecided => !_wasDecided && PreloadSessionCache.Instance.DailyGiftShouldAutoOpen is null && !HasWelcome;
    bool IsRewardFollowed => _afterReward is { HasEnded: false };

    public void BeginArrival() => _wasWelcomed = false;

    public IEnumerator Co_CampEntryAttendanceStep()
    {
        hold.Reach(GameManager.CampEntryPhase.EntryChecks);
        if (Gifts is { } gifts)
        {
            yield return news.Co_Show(
                new(() => OpenAsDecided(gifts))
                {
                    IsUndecided = () => IsUndecided,
                    LongestDecisionSeconds = LongestDecisionSeconds,
                }
            );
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

    /// <summary>Opens the gift if the server has said so. Its answer counts for one arrival.</summary>
    IEnumerator? OpenAsDecided(IDailyGifts gifts)
    {
        PreloadSessionCache loaded = PreloadSessionCache.Instance;
        DailyService.DailyGiftStatus? status = loaded.DailyGiftStatus;
        loaded.ConsumeDailyGiftStatus();
        _wasDecided = true;
        if (status is not null)
            gifts.OpenFromPreloadedStatus(status);
        return gifts.IsOpen ? Co_WaitUntilClosed(gifts) : null;
    }

    IEnumerator Co_WelcomeAfterReward(IDailyGifts gifts, bool waitsForReward)
    {
        if (waitsForReward)
        {
            // No popup is open between the gift and its reward, so play has to be stopped here.
            object pause = new();
            game.StopPlay(pause);
            try
            {
                yield return Wait.While(static () => !IsRewardOpen, LongestAnswerSeconds);
                yield return Wait.While(static () => IsRewardOpen, LongestReadingSeconds);
            }
            finally
            {
                game.ResumePlay(pause);
            }
        }
        yield return Co_Welcome(gifts);
    }

    IEnumerator Co_Welcome(IDailyGifts gifts) =>
        news.Co_Show(
            new(() => OpenWelcome(gifts))
            {
                // On a slow line the usual gift may arrive after the hero has left for a run.
                IsThere = () => HasWelcome && !_wasWelcomed && game.CurrentState != GameManager.GameState.InRun,
            }
        );

    IEnumerator? OpenWelcome(IDailyGifts gifts)
    {
        // It answers at once, since the server isn't asked.
        Task<bool> opened = gifts.TryAutoOpenWelcomePopupAsync(allowServerFallback: false);
        _wasWelcomed = opened is { IsCompletedSuccessfully: true, Result: true };
        if (_wasWelcomed)
            return Co_ReadWelcome(gifts);
        Log.Warning(
            $"[CampEntry] Dudi's board stays shut: {opened.Exception?.GetBaseException().Message ?? "nothing to take"}"
        );
        return null;
    }

    static IEnumerator Co_ReadWelcome(IDailyGifts gifts)
    {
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
