using System.Collections;
using Engine;

/// <summary>
/// Ways behind a cover. Each holds it until it is done, and the last one opens it. Each reaches its end, whatever other
/// covers do meanwhile.
/// </summary>
public partial class TransitionCanvasManager
{
    const float LongestWaitSeconds = 5;

    /// <summary>Who needs the cover now.</summary>
    readonly List<CoverHold> _holds = [];

    /// <summary>How somebody wanted to open it meanwhile. So it opens when the last of them lets go.</summary>
    (TransitionType Type, float Duration)? _postponed;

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
        Run(Co_Then(Co_Behind(Co_Do(midAction, holdSeconds), type), postAction));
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

    /// <summary>Taken before the cover closes. Nobody else opens it then, until this is disposed of.</summary>
    /// <param name="why">
    /// For the reports, if it may last as long as it likes. Otherwise <see cref="CoverWatch"/> ends it after a while.
    /// </param>
    public CoverHold Hold(string? why = null)
    {
        var hold = new CoverHold(this);
        _holds.Add(hold);
        if (why is not null)
            Watch.Keep(hold, why);
        return hold;
    }

    internal void LetGo(CoverHold hold)
    {
        Watch.Release(hold);
        if (_holds.Remove(hold) && _postponed is { } opening)
            TryOpen(opening.Type, opening.Duration);
    }

    /// <summary>False while others need the cover. Then it opens when they are done.</summary>
    internal bool TryOpen(TransitionType type, float duration, Action? onOpen = null)
    {
        if (_holds.Count > 0)
        {
            _postponed = (type, duration);
            return false;
        }
        _postponed = null;
        Uncover(type, onUncovered: onOpen, duration: duration);
        return true;
    }

    /// <summary>Opens a cover that was forgotten. Later ones must not wait for whoever has forgotten it.</summary>
    internal void OpenForgotten(TransitionType type, float duration)
    {
        _holds.Clear();
        Uncover(type, duration: duration);
    }

    /// <summary>Covers the screen, does the work behind the cover, and opens it, also when the work fails.</summary>
    internal IEnumerator Co_Behind(
        IEnumerator work,
        TransitionType type = TransitionType.Scroll,
        float coverSeconds = -1
    )
    {
        using (Hold())
        {
            yield return Co_BeCovered(type, "TransitionOnly", coverSeconds);
            yield return Routine.Guarded(work, static problem =>
                Log.Error("[TransitionCanvasManager] what was done behind a cover failed", problem)
            );
        }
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
        using CoverHold hold = Hold();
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

        void Arrive() => hasArrived = true;
    }

    /// <summary>Ends when the screen is open, or at once while somebody else needs it covered.</summary>
    internal IEnumerator Co_BeUncovered(TransitionType type, float duration = -1)
    {
        bool isOpen = false;
        if (!TryOpen(type, duration, () => isOpen = true))
            yield break;
        for (CoverMovement? mine = _movement; !isOpen && _movement == mine; )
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

    static IEnumerator Co_Do(Action? action, float holdSeconds)
    {
        CallBack(action);
        if (holdSeconds > 0)
            yield return Wait.RealSeconds(holdSeconds);
    }

    internal static IEnumerator Co_Then(IEnumerator movement, Action? then)
    {
        yield return movement;
        CallBack(then);
    }
}
