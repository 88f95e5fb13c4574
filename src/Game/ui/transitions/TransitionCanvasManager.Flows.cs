using System.Collections;
using Engine;

/// <summary>What goes on behind covers. Each flow comes to its own end, whatever other covers do meanwhile.</summary>
public partial class TransitionCanvasManager
{
    const float LongestWaitSeconds = 5;

    int _flowsWaitingForCover;

    /// <summary>
    /// Builds what nobody shall see yet behind a cover, and begins it once it is seen. Without covers both happen at
    /// once.
    /// </summary>
    /// <param name="onMap">The world map shows the way to this stage first.</param>
    /// <param name="coverSeconds">Each way; the usual time when it isn't positive.</param>
    /// <param name="underCover">What has to end before anything is built.</param>
    public static void Behind(
        Action build,
        float holdSeconds,
        Action begin,
        StageType? onMap = null,
        float coverSeconds = -1,
        Func<IEnumerator>? underCover = null
    )
    {
        Instance.TransitionOnly(
            build,
            holdSeconds,
            postAction: begin,
            onMap: onMap,
            coverSeconds: coverSeconds,
            underCover: underCover
        );
    }

    /// <summary>Covers, does what nobody shall see, and uncovers.</summary>
    public void TransitionOnly(
        Action? midAction,
        float holdSeconds = 0,
        TransitionType type = TransitionType.Scroll,
        bool flip = false,
        Action? postAction = null,
        StageType? onMap = null,
        float coverSeconds = -1,
        Func<IEnumerator>? underCover = null
    )
    {
        Activate();
        Run(Co_TransitionOnly(midAction, holdSeconds, type, postAction, onMap, coverSeconds, underCover));
    }

    IEnumerator Co_TransitionOnly(
        Action? midAction,
        float holdSeconds,
        TransitionType type,
        Action? postAction,
        StageType? onMap,
        float coverSeconds,
        Func<IEnumerator>? underCover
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
        Tell(midAction);
        if (holdSeconds > 0)
            yield return Wait.RealSeconds(holdSeconds);
        yield return Co_BeUncovered(type, coverSeconds);
        Tell(postAction);
    }

    /// <summary>
    /// Ends when nothing behind can be seen: by this cover, by another one that took its place, or by force after a
    /// while.
    /// </summary>
    IEnumerator Co_BeCovered(TransitionType type, string forWhat, float duration = -1)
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

    /// <summary>Ends when the screen is open, or when somebody else decides about it.</summary>
    IEnumerator Co_BeUncovered(TransitionType type, float duration = -1)
    {
        // The next flow has begun to close the screen and will open it.
        if (_flowsWaitingForCover > 0)
            yield break;
        bool isOpen = false;
        Uncover(type, onUncovered: () => isOpen = true, duration: duration);
        for (Movement? mine = _movement; !isOpen && _movement == mine; )
            yield return null;
    }

    /// <summary>For a result. Goes on at once when the screen is covered and nothing moves.</summary>
    void EnsureCovered(Action then)
    {
        if (IsFullyCovered)
        {
            Tell(then);
            return;
        }
        Activate();
        Run(Co_EnsureCovered(then));
    }

    IEnumerator Co_EnsureCovered(Action then)
    {
        // A cover that is on its way serves as well.
        if (IsCovered && !IsUncovering)
            yield return Wait.While(() => _movement is { Covers: true }, LongestWaitSeconds);
        if (!IsFullyCovered)
            yield return Co_BeCovered(TransitionType.Circle, "result");
        Tell(then);
    }
}
