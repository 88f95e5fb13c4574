using System.Collections;
using Engine;

/// <summary>
/// Covers the screen, does something behind the cover, and opens it again. Each such flow reaches its end, whatever
/// other covers do meanwhile.
/// </summary>
public partial class TransitionCanvasManager
{
    const float LongestWaitSeconds = 5;

    int _flowsWaitingForCover;

    /// <summary>Covers, does what nobody shall see, and uncovers.</summary>
    public void TransitionOnly(
        Action? midAction,
        float holdSeconds = 0,
        TransitionType type = TransitionType.Scroll,
        bool flip = false,
        Action? postAction = null
    )
    {
        Activate();
        Run(Co_Then(Co_Behind(midAction, holdSeconds, type), postAction));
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

    /// <summary>
    /// Covers the screen, builds something behind the cover, and opens it. <see cref="Passage.Lead"/> says more.
    /// </summary>
    internal IEnumerator Co_Behind(
        Action? build,
        float holdSeconds,
        TransitionType type = TransitionType.Scroll,
        StageType? onMap = null,
        float coverSeconds = -1,
        Func<IEnumerator>? underCover = null
    )
    {
        yield return Co_BeCovered(type, "TransitionOnly", coverSeconds);
        if (underCover is not null)
            yield return Routine.Guarded(underCover(), static problem =>
                Log.Error("[TransitionCanvasManager] what was waited for behind a cover failed", problem)
            );
        if (onMap is { } stage)
        {
            yield return GameManager.Instance.Co_WorldMapSequence(stage, null);
            RenewCover();
        }
        CallBack(build);
        if (holdSeconds > 0)
            yield return Wait.RealSeconds(holdSeconds);
        yield return Co_BeUncovered(type, coverSeconds);
    }

    /// <summary>
    /// Ends when the screen is completely covered: by this cover, by another one that has replaced it, or, if neither
    /// closes in time, by a dark one that is there at once.
    /// </summary>
    /// <param name="forWhat">For the log.</param>
    internal IEnumerator Co_BeCovered(TransitionType type, string forWhat, float duration = -1)
    {
        bool hasArrived = false;
        _flowsWaitingForCover++;
        try
        {
            Cover(type, onCovered: Arrive, duration: duration);
            double start = Clock.RealTime;
            while (!hasArrived && !Clock.IsRealOver(start + LongestWaitSeconds + Math.Max(0, duration)))
            {
                yield return null;
                if (IsFullyCovered)
                    hasArrived = true;
                else if (!hasArrived && (!IsCovered || IsUncovering))
                    Cover(type, onCovered: Arrive, duration: duration);
            }
            if (hasArrived)
                yield break;
            Log.Error(
                $"[TransitionCanvasManager] Scene transition cover callback timeout. scene={forWhat} "
                    + $"waited={Clock.RealTime - start:F1}s state={CoverDebugState}"
            );
            EnsureFadeCover();
        }
        finally
        {
            _flowsWaitingForCover--;
        }

        void Arrive() => hasArrived = true;
    }

    /// <summary>Ends when the screen is open, or when another flow has taken over the cover.</summary>
    internal IEnumerator Co_BeUncovered(TransitionType type, float duration = -1)
    {
        // Another flow is covering the screen, and will open it.
        if (_flowsWaitingForCover > 0)
            yield break;
        bool isOpen = false;
        Uncover(type, onUncovered: () => isOpen = true, duration: duration);
        for (Movement? mine = _movement; !isOpen && _movement == mine; )
            yield return null;
    }

    /// <summary>
    /// Covers the screen for a result. If it is completely covered already, `then` is called at once.
    /// </summary>
    internal void EnsureCovered(Action then)
    {
        if (IsFullyCovered)
        {
            CallBack(then);
            return;
        }
        Activate();
        Run(Co_EnsureCovered(then));
    }

    IEnumerator Co_EnsureCovered(Action then)
    {
        // A cover that is already closing will do.
        if (IsCovered && !IsUncovering)
            yield return Wait.While(() => _movement is { Covers: true }, LongestWaitSeconds);
        if (!IsFullyCovered)
            yield return Co_BeCovered(TransitionType.Circle, "result");
        CallBack(then);
    }

    internal static IEnumerator Co_Then(IEnumerator movement, Action? then)
    {
        yield return movement;
        CallBack(then);
    }
}
