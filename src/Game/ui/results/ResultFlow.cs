using System.Collections;
using Engine;
using static TransitionCanvasManager;

/// <summary>
/// Shows how something ended, one result at a time. The result lies in front of a cover, behind which the game can
/// rebuild the camp. Whatever other covers do meanwhile, the way home goes on, or the run would never end and be lost.
/// </summary>
public sealed class ResultFlow : Component
{
    public required ResultPanel panel;

    /// <summary>Whether the next way home goes on behind the cover of the last result.</summary>
    bool _isCoverKept;

    CoverHold? _cover;

    /// <summary>True from the request on, or a second result could be requested while the cover is closing.</summary>
    public bool IsShown => _cover is not null;

    TransitionCanvasManager Covers => field ??= Object.Need<TransitionCanvasManager>();

    /// <summary>Covers the screen and shows a result. False while another one is shown: then nothing happens.</summary>
    /// <param name="onConfirm">Leads on when the player has read it. Null hides it and opens the screen.</param>
    /// <param name="before">Called behind the cover, before the result is seen.</param>
    /// <param name="after">Called when it is seen.</param>
    /// <param name="underCover">
    /// Runs behind the cover, and calls the given action with what the player shall read in the end.
    /// </param>
    public bool Show(
        ShownResult result,
        Action? onConfirm = null,
        Action? before = null,
        Action? after = null,
        Func<Action<ShownResult>, IEnumerator>? underCover = null
    )
    {
        if (IsShown)
        {
            Log.Warning(
                $"[RESULT-DUP-AUDIT] A result is shown already. {result.GetType()} is left out.\n"
                    + Environment.StackTrace
            );
            return false;
        }
        _cover = Covers.Hold("result_visible");
        bool isSeen = false;
        if (result.ClosesCircle)
            Run(Co_Then(Covers.Co_BeCovered(TransitionType.Circle, "result"), GoOn));
        else
            Covers.EnsureCovered(GoOn);
        return true;

        void GoOn()
        {
            if (underCover is null)
                Open(result);
            else
                Run(Routine.Guarded(underCover(Open), problem =>
                    {
                        Log.Error("[ResultFlow] what comes before a result failed", problem);
                        Open(result);
                    }));
        }

        void Open(ShownResult final)
        {
            // What runs under the cover may fail after it has shown the result.
            if (isSeen)
                return;
            isSeen = true;
            CallBack(before);
            CallBack(() => panel.Show(final, () => Leave(onConfirm)));
            CallBack(after);
        }
    }

    /// <summary>Hides the result behind its cover, and opens the screen.</summary>
    public void Hide(Action? underCover = null, Action? whenOpen = null) =>
        Covers.EnsureCovered(() =>
        {
            using (Covers.Hold())
            {
                Forget();
                CallBack(underCover);
                panel.Hide();
            }
            Run(Co_Then(Covers.Co_BeUncovered(TransitionType.Circle), whenOpen));
        });

    /// <summary>
    /// Hides the result, but not its cover. When the way leads to the camp, <see cref="CoverForCampReturn"/> uses that.
    /// </summary>
    public void HideUnderCover(Action onHidden, bool returnToCamp = false) =>
        Covers.EnsureCovered(() =>
        {
            // Whoever leads on takes the cover over.
            CoverHold handover = Covers.Hold();
            Forget();
            _isCoverKept = returnToCamp;
            panel.Hide(() =>
            {
                CallBack(onHidden);
                handover.Dispose();
            });
        });

    /// <summary>Hides the result, and leaves covers as they are.</summary>
    public void HideAlone(Action? onHidden = null)
    {
        Forget();
        panel.Hide(() => CallBack(onHidden));
    }

    /// <summary>Covers the way home, unless the cover of the result has stayed for it.</summary>
    public void CoverForCampReturn(Action onCovered)
    {
        bool isKept = _isCoverKept;
        _isCoverKept = false;
        if (isKept && Covers.IsFullyCovered)
            CallBack(onCovered);
        else
        {
            Covers.Activate();
            Run(Co_Then(Covers.Co_BeCovered(TransitionType.Scroll, "camp"), onCovered));
        }
    }

    /// <summary>If the way on fails, the screen is opened, or the player would stay in the dark.</summary>
    void Leave(Action? onConfirm)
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
    }

    void Forget()
    {
        _cover?.Dispose();
        _cover = null;
        PopupCanvasManager.InstanceOrNone?.ReparentBlessInfoBackIfOnTransition();
    }
}
