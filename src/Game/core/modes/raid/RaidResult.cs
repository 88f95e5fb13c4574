using System.Collections;
using Engine;

/// <summary>
/// The end of a fight at the border, won or lost: the server hears of it, and the player reads what it was worth.
/// </summary>
static class RaidResult
{
    /// <param name="settled">
    /// Gets what is to be shown; null without a score, and then the fight ends as any other mode does.
    /// </param>
    public static IEnumerator Co_Settle(bool cleared, Action<Shown?> settled)
    {
        int coins = 0;
        BorderBlockadeService raid = BorderBlockadeService.Instance;
        BorderBlockadeService.ScoreResult? score = raid.PendingRun?.scoreResult;
        if (!cleared)
            raid.TryCapturePendingRunFailureScore(out score);
        if (score is not null && raid.PendingRun is { practice: false })
        {
            using var wait = new SlowWait(SlowWait.UsualSeconds);
            Task<BorderBlockadeSubmitRunResponse?> told = raid.SubmitPendingRunAsync(cleared);
            yield return told;
            if (told is { IsCompletedSuccessfully: true, Result: { } answer })
            {
                score.isNewRecord = answer.leaderboardNewBest;
                coins = answer.awardedCoin;
            }
            else
                Log.Warning("[BorderBlockade] the server hasn't confirmed the result, which is sent again later");
        }
        else if (score is null)
            Log.Warning("[BorderBlockade] there is no score, so the fight ends as any other mode does");
        raid.ClearPendingRun();
        PopupCanvasManager.Instance.HideBorderBlockadeRaidRecord();
        settled(score is null ? null : new(score, coins));
    }

    /// <param name="Coins">What the server has paid for the fight.</param>
    public sealed record Shown(BorderBlockadeService.ScoreResult Score, int Coins)
    {
        public void ShowUnder(TransitionCanvasManager covers, Action onConfirm)
        {
            PopupCanvasManager.Instance.modes.RestoreRaid();
            covers.ShowBorderBlockadeResultWithTransition(
                Score,
                postAction: () => covers.resultPanel.ShowRaidCoins(Coins),
                onConfirm: onConfirm,
                boardSnapshot: TransitionCanvasManager.CaptureResultBoardFromBingoManager()
            );
        }
    }
}
