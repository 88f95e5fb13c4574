using System.Collections;
using Engine;

/// <summary>
/// Shows how a run ended, one result at a time. The result lies in front of a cover, behind which the game can rebuild
/// the camp. Whatever other covers do meanwhile, the way home goes on, or the run would never end and be lost.
/// </summary>
public partial class TransitionCanvasManager
{
    public required ResultPanel resultPanel;

    bool _isResultPanelVisible,
        _keepResultCoverForCampReturn;

    /// <summary>True from the request on, or a second result could be requested while the cover is closing.</summary>
    public bool IsResultPanelVisible() => _isResultPanelVisible;

    /// <param name="givesBack">Whether the rewards of a defeat are only what the player had paid.</param>
    /// <param name="underCover">
    /// Runs behind the cover, and calls the given action when the result may be shown. Until then both lists of rewards
    /// may still change.
    /// </param>
    public void ShowResultWithTransition(
        bool isVictory,
        List<RewardPopup.RewardItemData>? victoryRewards,
        List<RewardPopup.RewardItemData>? defeatRewards,
        Action? preAction = null,
        Action? postAction = null,
        Action? onConfirm = null,
        ResultBoardSnapshot boardSnapshot = default,
        Func<Action, IEnumerator>? underCover = null,
        bool givesBack = false
    )
    {
        if (_isResultPanelVisible)
        {
            Log.Warning(
                $"[RESULT-DUP-AUDIT] A result is shown already. isVictory={isVictory}\n{Environment.StackTrace}"
            );
            return;
        }
        ShowUnderCircle(
            boardSnapshot,
            preAction,
            postAction,
            () =>
            {
                if (isVictory)
                    resultPanel.SetVictoryRewards(victoryRewards);
                else
                    resultPanel.SetDefeatRewards(defeatRewards, givesBack);
                resultPanel.Show(isVictory, Leave(onConfirm));
            },
            underCover
        );
    }

    public void ShowBorderBlockadeResultWithTransition(
        BorderBlockadeService.ScoreResult scoreResult,
        Action? preAction = null,
        Action? postAction = null,
        Action? onConfirm = null,
        ResultBoardSnapshot boardSnapshot = default
    )
    {
        if (_isResultPanelVisible)
        {
            Log.Warning("[RESULT-DUP-AUDIT] A result is shown already, so that of the raid is left out.");
            return;
        }
        ShowUnderCircle(boardSnapshot, preAction, postAction, () =>
            resultPanel.ShowBorderBlockadeVictory(scoreResult, Leave(onConfirm))
        );
    }

    /// <summary>False when it can't be shown.</summary>
    public bool ShowMoonEventResultWithTransition(
        int score,
        int perfect,
        int good,
        int miss,
        Action? preAction,
        Action? onConfirm,
        Item? rewardItem,
        int rewardAmount
    )
    {
        if (!resultPanel.HasMoonEventResult() || _isResultPanelVisible)
            return false;
        _isResultPanelVisible = true;
        Activate();
        Run(Co_Then(Co_BeCovered(TransitionType.Circle, "moon festival"), () =>
            {
                CallBack(preAction);
                resultPanel.ShowMoonEvent(score, perfect, good, miss, Leave(onConfirm), rewardItem, rewardAmount);
            }));
        return true;
    }

    /// <summary>Hides the result under its cover, and opens the screen.</summary>
    public void HideResultWithTransition(Action? midAction = null, Action? postAction = null) =>
        EnsureCovered(() =>
        {
            ForgetResult();
            CallBack(midAction);
            resultPanel.Hide();
            Run(Co_Then(Co_BeUncovered(TransitionType.Circle), postAction));
        });

    /// <summary>
    /// Hides the result, but not its cover. When the way leads to the camp, <see cref="CoverForCampReturn"/> uses that.
    /// </summary>
    public void HideResultUnderCircle(Action onHidden, bool returnToCamp = false) =>
        EnsureCovered(() =>
        {
            ForgetResult();
            _keepResultCoverForCampReturn = returnToCamp;
            resultPanel.Hide(() => CallBack(onHidden));
        });

    /// <summary>Hides the result, and leaves covers as they are.</summary>
    public void JustHideResultUI(Action? postAction = null)
    {
        ForgetResult();
        resultPanel.Hide(() => CallBack(postAction));
    }

    public void CoverForCampReturn(Action onCovered)
    {
        bool isKept = _keepResultCoverForCampReturn;
        _keepResultCoverForCampReturn = false;
        if (isKept && IsFullyCovered)
            CallBack(onCovered);
        else
        {
            Activate();
            Run(Co_Then(Co_BeCovered(TransitionType.Scroll, "camp"), onCovered));
        }
    }

    /// <param name="entryTitle">Shown on the cover, before the festival begins.</param>
    public void TransitionMoonEvent(Action midAction, Action? postAction = null, string? entryTitle = null)
    {
        string title = entryTitle ?? "";
        TransitionOnly(
            () =>
            {
                CallBack(midAction);
                if (title.Length > 0)
                    Place.TellLine(title);
            },
            title.Length > 0 ? Place.locationTextHoldSeconds : 0,
            postAction: postAction
        );
    }

    public void ExitMoonEventResult(Action midAction) =>
        HideResultUnderCircle(() =>
        {
            CallBack(midAction);
            Run(Co_BeUncovered(TransitionType.Circle));
        });

    void ShowUnderCircle(
        ResultBoardSnapshot board,
        Action? preAction,
        Action? postAction,
        Action show,
        Func<Action, IEnumerator>? underCover = null
    )
    {
        _isResultPanelVisible = true;
        ApplyResultBoardSnapshot(board);
        // Behind the cover, the run is cleared away.
        resultPanel.SetRunTally(RunTally.Capture());
        bool isShown = false;
        EnsureCovered(() =>
        {
            if (underCover is null)
                Show();
            else
                Run(Routine.Guarded(underCover(Show), problem =>
                    {
                        Log.Error("[TransitionCanvasManager] what comes before a result failed", problem);
                        Show();
                    }));
        });

        void Show()
        {
            // What runs under the cover may fail after it has shown the result.
            if (isShown)
                return;
            isShown = true;
            CallBack(preAction);
            CallBack(show);
            CallBack(postAction);
        }
    }

    /// <summary>
    /// What confirming the result does. If nothing was given, or that fails, the result and its cover are hidden.
    /// </summary>
    Action Leave(Action? onConfirm) =>
        () =>
        {
            try
            {
                if (onConfirm is null)
                    HideResultWithTransition();
                else
                    onConfirm();
            }
            catch (Exception problem)
            {
                Log.Error("[TransitionCanvasManager] the way back from a result failed", problem);
                HideResultWithTransition();
            }
        };

    void ForgetResult()
    {
        _isResultPanelVisible = false;
        RenewCover();
        resultPanel.SetOnConfirm(null);
        PopupCanvasManager.InstanceOrNone?.ReparentBlessInfoBackIfOnTransition();
    }

    static IEnumerator Co_Then(IEnumerator movement, Action? then)
    {
        yield return movement;
        CallBack(then);
    }
}
