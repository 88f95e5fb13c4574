using System.Collections;
using Engine;

/// <summary>
/// Leads new players through their first steps. A lesson (a "step") begins when the hero enters a room or a cell, or
/// when something happens, and only one runs at a time. This class begins and ends them. A lesson itself is a
/// <see cref="TutorialStepData"/>: <see cref="LessonWords"/> shows its lines, <see cref="LessonHold"/> holds what it
/// borrows from the game, and <see cref="RoomLessons"/> chooses the lesson of a room. <see cref="LessonState"/> knows
/// what was taught, and <see cref="LessonRecords"/> keeps it for the next game.
/// </summary>
public partial class TutorialManager : Singleton<TutorialManager>
{
    const float LongestBlowSeconds = 1.5f;

    readonly Dictionary<TutorialStepType, TutorialStepData> _steps = [];
    Routine? _sequence;

    /// <summary>What the last lesson has borrowed. It also tells that lesson from the one that follows.</summary>
    LessonHold? _hold;
    Action? _onComplete;

    public LessonWords Words => field ??= new(this);
    public LessonScreen Screen => field ??= new(this);
    internal LineTaps Taps => field ??= new(this);
    public Remarks Remarks => field ??= new(this);
    public FloorLights Lights => field ??= new();
    public StageGuides Guides => field ??= new(this);
    public RoomLessons Rooms => field ??= new(this);
    public HomecomingLessons Homecomings => field ??= new(this);
    public LessonState State { get; } = new();
    public TaughtBlessings Blessings { get; } = new();
    LessonReports Reports => field ??= new(this);

    /// <summary>True while the player is on one of the floors that teach.</summary>
    public bool IsTutorialActive { get; set; }

    /// <summary><see cref="TutorialStepType.None"/> while nothing is taught.</summary>
    public TutorialStepType CurrentStep { get; private set; }

    internal IReadOnlyDictionary<TutorialStepType, TutorialStepData> Steps => _steps;

    /// <summary>True while a step runs, or the practice that follows it.</summary>
    public bool HasRoutine => _sequence is { HasEnded: false };

    public event Action<string>? OnTutorialSignal;
    public event Action<TutorialStepType>? OnTutorialStepCompleted;

    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    public static bool IsTutorialStage => Save.CurrentStage == StageType.Tutorial;
    static SceneObject? Hero => GameManager.Instance.ActivePlayer?.Object;

    /// <summary>
    /// Whether a gate waits for the lesson that runs. Such a lesson counts as taught even if it is cut short: its
    /// moment doesn't come a second time, so the gate would stay shut for ever.
    /// </summary>
    bool OpensGate => _steps.GetValueOrDefault(CurrentStep) is { opensGateOf: not null };

    bool IsStriking =>
        Clock.Scale > 0
        && GameManager.Instance.ActivePlayer
            is { CurrentState: CharacterState.Attacking or CharacterState.Skill or CharacterState.Dash };

    /// <summary>
    /// Begins a step, and breaks off the one that runs, in the middle of its words or its practice. Unless that one had
    /// ended, or a gate waits for it, it doesn't count as taught. False when the new one can't be taught now: then the
    /// other goes on, and the caller does without a lesson. True also for a step that runs already, which stays as it
    /// is.
    /// </summary>
    /// <param name="target">The one who speaks.</param>
    /// <param name="onComplete">Not called when the step is broken off.</param>
    /// <param name="forceStart">Begins the step also when it runs already, or was taught before.</param>
    public bool StartTutorialSequence(
        TutorialStepType type,
        SceneObject? target = null,
        int startStepIndex = 0,
        Action? onComplete = null,
        bool forceStart = false
    )
    {
        if (type != TutorialStepType.None && !forceStart && type == CurrentStep)
            return true;
        if (_steps.GetValueOrDefault(type) is not { CanBegin: true } step || (step.WasTaught && !forceStart))
            return false;
        Guides.Stop(StageGuideOutcome.Interrupted);
        if (type != CurrentStep && OpensGate)
            EndTutorialSequence();
        LeaveSequence();
        CurrentStep = type;
        if (Save.CurrentStage == StageType.Camp)
            GameManager.Instance.Arrival.NotifyMandatoryTutorialStartedAtCamp();
        Screen.Begin();
        Words.Begin(Math.Clamp(startStepIndex, 0, step.messages.Length - 1));
        bool endsBlow = step.WaitsForBlow && IsStriking;
        if (!endsBlow)
            HaltHero();
        Reports.Begin(type);
        _hold = new(this);
        // A hero who walked on would leave behind what he is told about.
        if (step.StopsHero)
            _hold.Allow(Direction.Common);
        _onComplete = onComplete;
        // Every lesson waits for something first, so it can't end within this call.
        _sequence = Run(Co_Sequence(step, target, _hold, endsBlow));
        TransitionCanvasManager.Instance.UpdateTutorialDebugText(type.ToString());
        return true;
    }

    /// <summary>
    /// Begins the lesson whose moment has come, with the hero as its speaker. False when there is none, or it can't be
    /// taught now.
    /// </summary>
    internal bool TryBegin(LessonMoment moment) =>
        Hero is { IsAlive: true } hero
        && _steps.Values.FirstOrDefault(step => step.begins == moment) is { } lesson
        && StartTutorialSequence(lesson.stepType, hero);

    /// <summary>Breaks off the step, which then doesn't count as taught.</summary>
    public void StopTutorialSequence()
    {
        LeaveSequence();
        Clear();
    }

    /// <summary>
    /// Does the same as <see cref="StopTutorialSequence"/>, but can be called by the lesson itself, when it has failed.
    /// </summary>
    public void AbortTutorialSequenceForRetry()
    {
        TutorialStepType failed = CurrentStep;
        Reports.End(isCompleted: false);
        _onComplete = null;
        _hold?.Dispose();
        Clear();
        CameraController.Instance.FallowStart();
        if (Save.CurrentStage == StageType.Camp)
            FixedCanvasManager.Instance.RefreshCampPanelVisibility();
        // Until it comes again, the player goes on with what is left to do there.
        if (HomecomingLessons.IsTour(failed))
            CampGoals.Resume();
    }

    /// <summary>Counts the step as taught. Some go on with a practice.</summary>
    public void EndTutorialSequence()
    {
        TutorialStepType ended = CurrentStep;
        if (_steps.GetValueOrDefault(ended) is { Goal: var (milestone, light) })
        {
            Lights.Show(light);
            if (milestone != TutorialMilestoneType.None)
            {
                ShowMilestone(milestone);
                Save.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
            }
        }
        Words.HideSpeechBubble();
        Screen.FadeOutBlocker();
        CameraController.Instance.FallowStart();
        Screen.ShowHud();
        ForgetStep();
        // Taken first, since the calls below may begin another step, which has a callback of its own.
        Action? told = _onComplete;
        _onComplete = null;
        // Forgotten if somebody has called ResetHandledFloors during the lesson.
        if (ended != TutorialStepType.None)
            Complete(ended);
        told?.Invoke();
    }

    public void ShowMilestone(TutorialMilestoneType type)
    {
        PopupCanvasManager.Instance.ShowTutorialMilestone(type);
        if (type == TutorialMilestoneType.GoToAlter)
            Hero?.Need<DirectionGuideController>().LeadToAltar();
    }

    /// <summary>Call it when something has happened that a lesson may wait for.</summary>
    public void NotifyTutorialSignal(LessonSignal signal) => NotifyTutorialSignal($"{signal}");

    /// <inheritdoc cref="NotifyTutorialSignal(LessonSignal)"/>
    public void NotifyTutorialSignal(string key) => OnTutorialSignal.Tell(key, "tutorial");

    /// <summary>Reads anew what each step says, and what the save counts as taught.</summary>
    public void RefreshTutorialSteps()
    {
        _steps.Clear();
        foreach (TutorialStepData step in Game.Of<Content>().All<TutorialStepData>())
            _steps.TryAdd(step.stepType, step);
        State.Read(_steps.Values);
    }

    /// <summary>Lets all lessons begin anew, without stopping the one that runs.</summary>
    public void ResetHandledFloors()
    {
        State.Forget();
        Rooms.Forget();
        ForgetStep();
        RefreshTutorialSteps();
    }

    static void HaltHero() => GameManager.Instance.ActivePlayer?.thisController.Halt();

    void Hear(string signal)
    {
        if (Enum.TryParse(signal, out LessonSignal known))
            TryBegin(new() { onSignal = known });
    }

    /// <summary>Remembers that a step has ended, and tells everybody.</summary>
    void Complete(TutorialStepType step)
    {
        State.Finish(step);
        if (_steps[step].Record is { } record)
            GameManager.Instance.LessonRecords.Finish(record);
        Reports.End(isCompleted: true);
        OnTutorialStepCompleted.Tell(step, "tutorial");
    }

    IEnumerator Co_Sequence(TutorialStepData step, SceneObject? target, LessonHold hold, bool endsBlow)
    {
        yield return Routine.Guarded(Co_Teach(), problem =>
        {
            Log.Error($"[tutorial] {step.stepType} failed", problem);
            if (IsLeftOpen())
                GiveUp();
        });

        IEnumerator Co_Teach()
        {
            try
            {
                if (endsBlow)
                {
                    yield return Wait.While(() => IsStriking, LongestBlowSeconds);
                    HaltHero();
                }
                yield return step.Teach(hold, target);
            }
            finally
            {
                hold.Dispose();
            }
            if (IsLeftOpen())
                throw new InvalidOperationException("It is over, but has never ended its step.");
        }

        // False also when another lesson has taken its place.
        bool IsLeftOpen() => _hold == hold && CurrentStep != TutorialStepType.None;
    }

    /// <summary>
    /// Ends the step of a lesson that can't do so itself. Screens, cards and the board of blessings wait for that.
    /// </summary>
    void GiveUp()
    {
        if (OpensGate)
            EndTutorialSequence();
        else
            AbortTutorialSequenceForRetry();
    }

    /// <summary>
    /// Breaks off the lesson that runs, if there is one. Everything it has borrowed is given back now, before another
    /// lesson borrows the same.
    /// </summary>
    void LeaveSequence()
    {
        Routine? left = _sequence;
        if (left is { HasEnded: false })
            Reports.End(isCompleted: false);
        LessonHold? hold = _hold;
        _sequence = null;
        _hold = null;
        _onComplete = null;
        hold?.Dispose();
        left?.Stop();
    }

    void Clear()
    {
        Words.HideAll();
        Screen.HideAll();
        Lights.HideAll();
        ForgetStep();
    }

    void ForgetStep()
    {
        CurrentStep = TutorialStepType.None;
        Words.Index = 0;
    }

    protected override void Created()
    {
        base.Created();
        if (IsAlive)
            RefreshTutorialSteps();
    }

    protected override void Enabled()
    {
        // Made now, so that it has followed the player's presses by the time a picture asks how he plays.
        _ = Game.Own<LastHand>();
        OnTutorialSignal += Hear;
        EventManager.Instance.OnRoomStart += Rooms.Handle;
        Rooms.HandleCurrentRoom();
    }

    protected override void Disabled()
    {
        OnTutorialSignal -= Hear;
        EventManager.Instance.OnRoomStart -= Rooms.Handle;
        Rooms.StopWatching();
        Guides.Stop(StageGuideOutcome.Interrupted);
        LeaveSequence();
    }

    protected override void SceneLeft()
    {
        StopTutorialSequence();
        Lights.ForgetPlaces();
        Rooms.Forget();
        IsTutorialActive = false;
    }
}
