using System.Collections;
using Engine;

/// <summary>
/// Shows guides: single messages for certain places of the campaign, which appear when a room begins. They are
/// registered by other code; the game has none of its own. A guide counts as seen only if account, run and floor are
/// still the same when it ends.
/// </summary>
public sealed class StageGuides(TutorialManager lessons)
{
    readonly List<StageGuideDefinition> _registered = [];
    StageGuideDefinition? _active;
    StageGuideIdentity _identity;
    Routine? _routine;
    double _clickableAt;
    bool _isAdvanceRequested;

    /// <summary>The number of the bubble or message that shows the guide.</summary>
    int _display;

    public event Action<StageGuideDefinition, StageGuideOutcome>? Finished;

    public int Count => _registered.Count;
    public bool IsRunning => _active is not null;
    public string? ActiveId => _active?.id;
    public StageGuideOutcome LastOutcome { get; private set; }
    public StageGuideStartResult LastStartResult { get; private set; } = StageGuideStartResult.NotConfigured;

    static GameManager Play => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static SystemMessageUI Toast => PopupCanvasManager.Instance.systemMessageUI;

    /// <summary>Null while the game is being closed, which also ends a guide.</summary>
    static SystemMessageUI? ToastOrNone => PopupCanvasManager.InstanceOrNone?.systemMessageUI;

    static WorldSpaceCanvasRoot Bubbles => WorldSpaceCanvasRoot.Instance;

    static int Floor => Play.CurrentRoom?.roomData.floor ?? Save.CurrentFloorInStage;

    /// <summary>False when the guide replaces one of the same name, or has nothing to say.</summary>
    public bool Register(StageGuideDefinition? definition)
    {
        if (definition is not { IsConfigured: true })
            return false;
        int known = _registered.FindIndex(guide => guide.id == definition.id);
        if (known >= 0)
            _registered[known] = definition.Clone();
        else
            _registered.Add(definition.Clone());
        return known < 0;
    }

    public bool Unregister(string? guideId) =>
        !string.IsNullOrWhiteSpace(guideId) && _registered.RemoveAll(guide => guide.id == guideId) > 0;

    public void Clear() => _registered.Clear();

    /// <summary>Shows the first guide that fits the room which has begun.</summary>
    internal void Offer(int floor, SceneObject? hero)
    {
        if (_registered.Count == 0 || IsRunning)
            return;
        StageGuideContext context = ContextOn(floor);
        foreach (StageGuideDefinition guide in _registered.ToArray())
            if (TryStart(guide, hero, context) == StageGuideStartResult.Started)
                return;
    }

    public StageGuideStartResult TryStart(StageGuideDefinition? definition, SceneObject? target) =>
        TryStart(definition, target, ContextOn(Floor));

    StageGuideStartResult TryStart(StageGuideDefinition? definition, SceneObject? target, in StageGuideContext context)
    {
        LastStartResult = StageGuidePolicy.ResolveStart(definition, context, Save.GetStageGuideOutcome(definition?.id));
        if (LastStartResult != StageGuideStartResult.Started)
            return LastStartResult;
        StageGuideDefinition guide = definition!.Clone(); // Without one there is nothing to start.
        target ??= Play.ActivePlayer?.Object;
        if (!CanShow(guide.displayKind, target))
            return LastStartResult = StageGuideStartResult.UiUnavailable;
        _active = guide;
        _identity = StageGuideIdentity.Capture(guide, context);
        _isAdvanceRequested = false;
        Routine started = lessons.Run(Co_Run(guide, target));
        // The guide may have ended within its first step.
        _routine = _active == guide ? started : null;
        return LastStartResult;
    }

    /// <returns>False when none runs.</returns>
    public bool Stop(StageGuideOutcome outcome)
    {
        if (_active is not { } guide)
            return false;
        Routine? running = _routine;
        Finish(guide, outcome);
        running?.Stop();
        return true;
    }

    /// <summary>Ends the message. A tap that comes too early only makes it nod.</summary>
    internal void Tap()
    {
        if (StageGuidePolicy.CanAcceptAdvance(lessons.Clock.RealTime, _clickableAt))
            _isAdvanceRequested = true;
        else
            lessons.Words.Nod();
    }

    IEnumerator Co_Run(StageGuideDefinition guide, SceneObject? target)
    {
        TutorialManager.FlushPlayerInputs();
        lessons.Screen.ShowBlocker(fadesHud: false);
        Show(guide, target);
        StageGuideOutcome outcome = StageGuideOutcome.Interrupted;
        while (true)
        {
            StageGuideDisplayState display = StageGuidePolicy.ResolveDisplayState(
                shownByGuide: true,
                Owns(guide),
                HasGoneByItself(guide)
            );
            if (display == StageGuideDisplayState.Lost || IsStale(guide))
                break;
            // Requested by a tap, or by a message that has gone by itself.
            if (_isAdvanceRequested)
            {
                outcome = StageGuideOutcome.Completed;
                break;
            }
            yield return null;
        }
        Finish(guide, outcome);
    }

    void Show(StageGuideDefinition guide, SceneObject? target)
    {
        _clickableAt = lessons.Clock.RealTime + LessonWords.FirstClickLockSeconds;
        if (guide.displayKind == StageGuideDisplayKind.SpeechBubble)
        {
            // TryStart has made sure that there is a speaker.
            Bubbles.ShowSpeechBubble(target!, guide.messageKey, readySeconds: LessonWords.FirstClickLockSeconds);
            _display = Bubbles.SpeechBubbleGeneration;
            return;
        }
        PopupCanvasManager.Instance.ShowSystemMessage(guide.messageKey, waitForClick: true, onComplete: () =>
            _isAdvanceRequested = true
        );
        Toast.SetPointerClickableAfter(_clickableAt);
        _display = Toast.ShowGeneration;
    }

    void Finish(StageGuideDefinition guide, StageGuideOutcome outcome)
    {
        StageGuideIdentity began = _identity;
        bool isOwner = Owns(guide);
        _active = null;
        _routine = null;
        _isAdvanceRequested = false;
        if (StageGuideCleanup.ShouldHideOwnedDisplay(shownByGuide: true, isOwner))
        {
            if (guide.displayKind == StageGuideDisplayKind.SpeechBubble)
                lessons.Words.HideSpeechBubble();
            else
                Toast.HideImmediate();
        }
        lessons.Screen.FadeOutBlocker();
        StageGuideContext now = ContextOn(Floor);
        LastOutcome = StageGuidePolicy.ResolveFinalOutcome(
            outcome,
            now.saveReady && StageGuideIdentity.Capture(guide, now).Matches(began)
        );
        if (StageGuidePolicy.ShouldRecord(guide, LastOutcome))
            Save.RecordStageGuideOutcome(guide.id, LastOutcome, began.OwnerUid);
        Finished?.Invoke(guide, LastOutcome);
    }

    bool Owns(StageGuideDefinition guide) =>
        guide.displayKind == StageGuideDisplayKind.SpeechBubble
            // A guide also ends with its scene, whose bubbles may have gone before it.
            ? WorldSpaceCanvasRoot.InstanceOrNone?.IsShowingSpeechBubbleGeneration(_display) == true
            : ToastOrNone?.IsShowingGeneration(_display) == true;

    bool HasGoneByItself(StageGuideDefinition guide) =>
        guide.displayKind == StageGuideDisplayKind.SystemMessage
        && ToastOrNone?.IsGenerationCompleted(_display) == true;

    /// <summary>
    /// Whether the situation has changed since the guide began. Popups and pauses only make it wait.
    /// </summary>
    bool IsStale(StageGuideDefinition guide)
    {
        StageGuideContext now = ContextOn(Floor);
        return now.tutorialSequenceRunning
            || now.standaloneGuideActive
            || !now.hostActive
            || now.transitioning
            || !now.playerReady
            || !now.runReady
            || !StageGuideIdentity.Capture(guide, now).Matches(_identity);
    }

    static bool CanShow(StageGuideDisplayKind kind, SceneObject? target) =>
        kind == StageGuideDisplayKind.SystemMessage
            ? !Toast.IsShowing
            : target is { IsAlive: true } && !Bubbles.HasActiveSpeechBubble;

    StageGuideContext ContextOn(int floor) => StageGuideContext.Capture(lessons, floor);
}
