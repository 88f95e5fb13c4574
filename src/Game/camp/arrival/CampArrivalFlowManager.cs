using System.Collections;
using Engine;

/// <summary>
/// What an arrival in the camp brings waits here for its turn: one step at a time, the lowest first, never behind a
/// cover and never during a lesson. A step that fails is logged, and the next one comes.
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

    /// <summary>Only the list of modes comes before the camp is seen.</summary>
    bool IsHidden =>
        _pending is not [(Step.EventModePopupRestore, _), ..]
        && (
            GameManager.Instance.onTransition
            || TransitionCanvasManager.Instance.IsCovered
            || TransitionCanvasManager.Instance.IsFirstRunOpeningPlaying
        );

    public static CampArrivalFlowManager EnsureExists() => Instance;

    /// <summary>The first one of a kind counts until it has run.</summary>
    public void Enqueue(Step step, Func<IEnumerator>? begin)
    {
        if (begin is null || step == _runningStep || _pending.Exists(other => other.Step == step))
            return;
        int place = _pending.FindIndex(other => other.Step > step);
        _pending.Insert(place < 0 ? _pending.Count : place, (step, begin));
        if (!IsRunning)
            _runner = Run(Co_Run());
    }

    /// <summary>Whoever leaves the camp sees no more of what was to come.</summary>
    public void CancelForCampExit(string reason)
    {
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
        while (_pending.Count > 0)
        {
            yield return Co_WaitForPlayer();
            if (!IsInCamp)
            {
                CancelForCampExit("StageLeftCampGate");
                yield break;
            }
            // One that came meanwhile may be the first now.
            (Step step, Func<IEnumerator> begin) = _pending[0];
            _pending.RemoveAt(0);
            _runningStep = step;
            yield return Routine.Guarded(Co_Step(begin), problem =>
                Log.Error($"[CampArrivalFlow] {step} failed", problem)
            );
            _runningStep = null;
        }
        _runner = null;
    }

    /// <summary>Begins inside the guard, since that may fail too.</summary>
    static IEnumerator Co_Step(Func<IEnumerator> begin)
    {
        yield return begin();
    }

    /// <summary>Until he can see what comes, and no lesson needs him.</summary>
    IEnumerator Co_WaitForPlayer()
    {
        bool isTaught = false;
        do
        {
            yield return null;
            bool isRunning = TutorialManager.Instance.IsRunningSequence;
            if (isTaught != isRunning)
            {
                isTaught = isRunning;
                GameManager.Instance.Arrival.WaitForLesson(isTaught);
            }
        } while (IsInCamp && (IsHidden || isTaught));
    }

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
