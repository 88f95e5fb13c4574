using System.Collections;
using Engine;

/// <summary>
/// Shows how a run ended, one result at a time. The result lies in front of a cover, behind which the game can rebuild
/// the camp. Whatever other covers do meanwhile, the way home goes on, or the run would never end and be lost.
/// </summary>
public sealed class ResultFlow : Component
{
    public required ResultPanel panel;

    bool _isCoverKept;

    /// <summary>True from the request on, or a second result could be requested while the cover is closing.</summary>
    public bool IsShown
    {
        get;
        private set
        {
            field = value;
            if (value)
                Covers.Watch.Keep(this, "result_visible");
            else
                Covers.Watch.Release(this);
        }
    }

    TransitionCanvasManager Covers => field ??= Object.Need<TransitionCanvasManager>();

    /// <param name="givesBack">Whether the rewards of a defeat are only what the player had paid.</param>
    /// <param name="underCover">
    /// Runs behind the cover, and calls the given action when the result may be shown. Until then both lists of rewards
    /// may still change.
    /// </param>
    public void ShowRun(
        bool isVictory,
        List<RewardPopup.RewardItemData>? victoryRewards,
        List<RewardPopup.RewardItemData>? defeatRewards,
        Action? preAction = null,
        Action? postAction = null,
        Action? onConfirm = null,
        TransitionCanvasManager.ResultBoardSnapshot boardSnapshot = default,
        Func<Action, IEnumerator>? underCover = null,
        bool givesBack = false
    )
    {
        if (IsShown)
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
                    panel.SetVictoryRewards(victoryRewards);
                else
                    panel.SetDefeatRewards(defeatRewards, givesBack);
                panel.Show(isVictory, Leave(onConfirm));
            },
            underCover
        );
    }

    public void ShowRaid(
        BorderBlockadeService.ScoreResult scoreResult,
        Action? preAction = null,
        Action? postAction = null,
        Action? onConfirm = null,
        TransitionCanvasManager.ResultBoardSnapshot boardSnapshot = default
    )
    {
        if (IsShown)
        {
            Log.Warning("[RESULT-DUP-AUDIT] A result is shown already, so that of the raid is left out.");
            return;
        }
        ShowUnderCircle(boardSnapshot, preAction, postAction, () =>
            panel.ShowBorderBlockadeVictory(scoreResult, Leave(onConfirm))
        );
    }

    /// <summary>False when it can't be shown.</summary>
    public bool ShowSong(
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
        if (!panel.HasMoonEventResult() || IsShown)
            return false;
        IsShown = true;
        Covers.Activate();
        Run(TransitionCanvasManager.Co_Then(Covers.Co_BeCovered(TransitionType.Circle, "moon festival"), () =>
            {
                TransitionCanvasManager.CallBack(preAction);
                panel.ShowMoonEvent(score, perfect, good, miss, Leave(onConfirm), rewardItem, rewardAmount);
            }));
        return true;
    }

    /// <summary>Hides the result under its cover, and opens the screen.</summary>
    public void Hide(Action? midAction = null, Action? postAction = null) =>
        Covers.EnsureCovered(() =>
        {
            Forget();
            TransitionCanvasManager.CallBack(midAction);
            panel.Hide();
            Run(TransitionCanvasManager.Co_Then(Covers.Co_BeUncovered(TransitionType.Circle), postAction));
        });

    /// <summary>
    /// Hides the result, but not its cover. When the way leads to the camp, <see cref="CoverForCampReturn"/> uses that.
    /// </summary>
    public void HideUnderCover(Action onHidden, bool returnToCamp = false) =>
        Covers.EnsureCovered(() =>
        {
            Forget();
            _isCoverKept = returnToCamp;
            panel.Hide(() => TransitionCanvasManager.CallBack(onHidden));
        });

    /// <summary>Hides the result, and leaves covers as they are.</summary>
    public void HideAlone(Action? postAction = null)
    {
        Forget();
        panel.Hide(() => TransitionCanvasManager.CallBack(postAction));
    }

    public void CoverForCampReturn(Action onCovered)
    {
        bool isKept = _isCoverKept;
        _isCoverKept = false;
        if (isKept && Covers.IsFullyCovered)
            TransitionCanvasManager.CallBack(onCovered);
        else
        {
            Covers.Activate();
            Run(TransitionCanvasManager.Co_Then(Covers.Co_BeCovered(TransitionType.Scroll, "camp"), onCovered));
        }
    }

    public void LeaveSong(Action midAction) =>
        HideUnderCover(() =>
        {
            TransitionCanvasManager.CallBack(midAction);
            Run(Covers.Co_BeUncovered(TransitionType.Circle));
        });

    void ShowUnderCircle(
        TransitionCanvasManager.ResultBoardSnapshot board,
        Action? preAction,
        Action? postAction,
        Action show,
        Func<Action, IEnumerator>? underCover = null
    )
    {
        IsShown = true;
        ApplyBoard(board);
        // Behind the cover, the run is cleared away.
        panel.SetRunTally(RunTally.Capture());
        bool isShown = false;
        Covers.EnsureCovered(() =>
        {
            if (underCover is null)
                Show();
            else
                Run(Routine.Guarded(underCover(Show), problem =>
                    {
                        Log.Error("[ResultFlow] what comes before a result failed", problem);
                        Show();
                    }));
        });

        void Show()
        {
            // What runs under the cover may fail after it has shown the result.
            if (isShown)
                return;
            isShown = true;
            TransitionCanvasManager.CallBack(preAction);
            TransitionCanvasManager.CallBack(show);
            TransitionCanvasManager.CallBack(postAction);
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
                    Hide();
                else
                    onConfirm();
            }
            catch (Exception problem)
            {
                Log.Error("[ResultFlow] the way back from a result failed", problem);
                Hide();
            }
        };

    void Forget()
    {
        IsShown = false;
        panel.SetOnConfirm(null);
        PopupCanvasManager.InstanceOrNone?.ReparentBlessInfoBackIfOnTransition();
    }

    void ApplyBoard(TransitionCanvasManager.ResultBoardSnapshot given)
    {
        TransitionCanvasManager.ResultBoardSnapshot board = given.IsValid
            ? given
            : TransitionCanvasManager.CaptureResultBoardFromBingoManager();
        panel.SetResultBoardData(
            board.BoardState,
            board.BoardDimension,
            board.CursedSlots,
            board.ColorMapping,
            board.FrameColors
        );
    }
}
