using System.Collections;
using Engine;

/// <summary>
/// Runs the steps of an arrival in the camp, one at a time and in the order of their numbers, but never behind a cover
/// or during a lesson. If a step fails, that is logged and the next one runs.
/// </summary>
public sealed class CampArrivalFlowManager : Singleton<CampArrivalFlowManager>
{
    readonly List<(Step Step, Func<IEnumerator> Begin)> _pending = [];
    Routine? _runner;
    Step? _runningStep;

    public bool IsIdle => !IsRunning && _pending.Count == 0;
    public bool IsExecutingStep => _runningStep is not null;
    public bool HasOutstandingSteps => _pending.Count > 0 || IsExecutingStep;

    bool IsRunning => _runner is { HasEnded: false };
    static bool IsInCamp => SaveLoadDataManager.Instance.CurrentStage is StageType.Camp;

    /// <summary>While the player can't see the camp, only the list of modes may open.</summary>
    bool MustWait =>
        _pending is not [(Step.EventModePopupRestore, _), ..]
        && (!GameManager.Instance.IsRoomSeen || TransitionCanvasManager.Instance.IsFirstRunOpeningPlaying);

    public static CampArrivalFlowManager EnsureExists() => Instance;

    /// <summary>Does nothing if the same step is waiting or running already.</summary>
    public void Enqueue(Step step, Func<IEnumerator>? begin)
    {
        if (begin is null || step == _runningStep || _pending.Exists(other => other.Step == step))
            return;
        int place = _pending.FindIndex(other => other.Step > step);
        _pending.Insert(place < 0 ? _pending.Count : place, (step, begin));
        if (!IsRunning)
            _runner = Run(Co_Run());
    }

    /// <summary>
    /// Called when the hero leaves the camp. Steps that still wait are dropped, and the arrival lets go of the hero and
    /// ends its phase, also when that was a lesson's.
    /// </summary>
    public void CancelForCampExit(string reason)
    {
        // He may leave by a screen that was open as the tour began. It would go on in his fight, so it comes again when
        // he is home.
        if (HomecomingLessons.IsTour(TutorialManager.Instance.CurrentStep))
            TutorialManager.Instance.StopTutorialSequence();
        if (IsIdle)
            return;
        Forget();
        GameManager.Instance.Arrival.Cancel();
        Log.Info($"[CampArrivalFlow] CancelForCampExit({reason})");
    }

    protected override void SceneLeft() => Forget();

    void Forget()
    {
        _pending.Clear();
        _runningStep = null;
        Routine? runner = _runner;
        _runner = null;
        runner?.Stop();
    }

    IEnumerator Co_Run()
    {
        try
        {
            while (_pending.Count > 0)
            {
                yield return Co_WaitForPlayer();
                if (!IsInCamp)
                {
                    // It stops this routine, too, and ends the phase if a lesson was still being waited for.
                    CancelForCampExit("StageLeftCampGate");
                    yield break;
                }
                // Taken only now, since a step with a lower number may have been added meanwhile.
                (Step step, Func<IEnumerator> begin) = _pending[0];
                _pending.RemoveAt(0);
                _runningStep = step;
                yield return Routine.Guarded(Co_Step(begin), problem =>
                    Log.Error($"[CampArrivalFlow] {step} failed", problem)
                );
                _runningStep = null;
            }
        }
        finally
        {
            // It may be gone already when the game closes.
            GameManager.InstanceOrNone?.Arrival.End();
        }
    }

    /// <summary>`begin` is called here, inside the guard, since it may fail too.</summary>
    static IEnumerator Co_Step(Func<IEnumerator> begin)
    {
        yield return begin();
    }

    /// <summary>Waits until the player sees the camp and no lesson is going on.</summary>
    IEnumerator Co_WaitForPlayer()
    {
        bool isTaught = false;
        do
        {
            yield return null;
            bool isLesson = TutorialManager.Instance.IsRunningSequence;
            if (isTaught != isLesson)
            {
                isTaught = isLesson;
                GameManager.Instance.Arrival.WaitForLesson(isTaught);
            }
        } while (IsInCamp && (MustWait || isTaught));
    }

    /// <summary>
    /// Everything that an arrival may bring. The numbers are the only place that says what comes before what.
    /// </summary>
    public enum Step
    {
        EventModePopupRestore = 50,
        ContentUnlock = 100,
        BossBlessingUnlock = 125,
        HiddenMineVisitRewards = 150,
        DailyAttendance = 200,
        LimitedPackage = 250,
        Notice = 300,
        ResonanceStonePlacement = 400,
        LimitedPackageAutoPopup = 500,
    }
}
