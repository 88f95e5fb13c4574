/*
 * Answers questions about the lesson in hand and passes orders on to the objects that do the work,
 * such as State, Blessings, Lights, Guides, Words and Screen. It keeps no values of its own: what
 * it tells about a running lesson is worked out at each call from CurrentStep and _hold, which
 * StartTutorialSequence sets. What was taught or is still expected comes from State instead, so it
 * can be asked while no lesson runs. An answer holds only for the moment, so ask again after a
 * lesson has begun or ended.
 */
using System.Numerics;
using Engine;

/// <summary>
/// The members by which other code reaches the lessons. Nearly all of them only lead to one of the smaller classes.
/// </summary>
public partial class TutorialManager
{
    /// <summary>Whether a lesson counts as taught: by the save, or because this game has no lessons.</summary>
    public static bool IsTaught(bool wasTaught) => wasTaught || Game.Find<FirstLessons.School>() is null;

    public bool IsStepCompleted(TutorialStepType type) => State.IsDone(type);

    public TutorialStepType LastCompletedStep => State.Last;
    public int CompletedStepCount => State.Count;
    /// <summary>
    /// The dodge noted in State decides this, not a look at the enemy.
    /// </summary>
    public bool IsEnemyEncounterFinished => State.HasDodged;

    /// <summary>
    /// True while a lesson speaks, but not in its practice. Screens that open by themselves wait for the end.
    /// </summary>
    public bool IsRunningSequence => CurrentStep != TutorialStepType.None || Guides.IsRunning;
    public bool IsInProgress => IsRunningSequence;

    /// <summary>
    /// Already false for a step when OnTutorialStepCompleted tells of its end, because
    /// EndTutorialSequence resets CurrentStep before it calls Complete.
    /// </summary>
    public bool IsCampWakeUpRunning => CurrentStep == TutorialStepType.CampWakeUp;
    public bool IsHeroPickUpRunning => CurrentStep == TutorialStepType.HeroPickUp;
    public bool IsAstraContentUnlockRunning => CurrentStep == TutorialStepType.AstraContentUnlock;
    /// <summary>
    /// Asks for both, since a lesson that is only expected has not become CurrentStep yet.
    /// </summary>
    public bool IsCampWakeUpPendingOrRunning => PendingCampWakeUp || IsCampWakeUpRunning;
    public bool IsHeroPickUpPendingOrRunning => PendingHeroPickUp || IsHeroPickUpRunning;

    // Lessons that wait until the hero next comes into the lobby.
    public bool PendingCampWakeUp
    {
        get => State.IsExpected(TutorialStepType.CampWakeUp);
        set => State.Expect(TutorialStepType.CampWakeUp, value);
    }
    public bool PendingHeroPickUp
    {
        get => State.IsExpected(TutorialStepType.HeroPickUp);
        set => State.Expect(TutorialStepType.HeroPickUp, value);
    }
    public bool PendingAstraContentUnlock
    {
        get => State.IsExpected(TutorialStepType.AstraContentUnlock);
        set => State.Expect(TutorialStepType.AstraContentUnlock, value);
    }

    /// <summary>
    /// Works only on the three flags it is given and changes nothing, so the caller has to set
    /// PendingHeroPickUp itself. With true, false, false it says yes; once the lesson is pending or
    /// done it says no, so asking again doesn't arm it twice.
    /// </summary>
    public static bool ShouldArmHeroPickUpFromPersistedFlags(
        bool campWakeUpTutorialDone,
        bool heroPickUpTutorialDone,
        bool pendingHeroPickUp
    ) => campWakeUpTutorialDone && !heroPickUpTutorialDone && !pendingHeroPickUp;

    /// <summary>
    /// Outside the floors that teach, holding is free. On them it needs a lesson whose hold allows
    /// the charge, or SkillActive already completed.
    /// </summary>
    public bool IsHoldInputAllowedInTutorial =>
        !IsTutorialActive || _hold is { AllowsCharge: true } || IsStepCompleted(TutorialStepType.SkillActive);

    /// <summary>Whether a lesson speaks of that popup, which the player then can't close.</summary>
    public bool Leads(PopupUI popup) => _hold?.Leads(popup) == true;

    // Blessings.

    public int BlessingInteractionCount => Blessings.Count;

    /// <summary>The only slot that takes the blessing; -1 for any.</summary>
    public int TutorialBlessBingoMandatorySlotIndex => Blessings.Slot ?? -1;
    public BlessInstance? TargetBlessing
    {
        get => Blessings.Given;
        set => Blessings.Given = value;
    }

    /// <summary>
    /// Any negative index means no fixed slot and is kept as null, which the getter turns back into
    /// -1. Slot 0 is a real slot: 0 stays 0, while -5 is read back as -1.
    /// </summary>
    public void SetTutorialBlessBingoMandatorySlotIndex(int index) => Blessings.Slot = index < 0 ? null : index;

    public void ClearTutorialBlessBingoMandatorySlot() => Blessings.Slot = null;

    public void ResetBlessingCount() => Blessings.Forget();

    public void IncrementBlessingCount() => Blessings.Take();

    // Words, goals and lights.

    public float BlockerClickLockSeconds => LessonWords.ClickLockSeconds;

    public void OnBlockerClicked() => Words.Tap();

    public void ShowGuideSimple(TutorialBlockerUI.TutorialGuideType type) => Screen.ShowGuideSimple(type);

    public void HideStandaloneGuide() => Screen.HideStandaloneGuide();

    public void HideMilestone() => PopupCanvasManager.Instance.HideTutorialMilestone();

    public void RefreshAutoMilestone() => PopupCanvasManager.Instance.tutorialMilestoneUI.Resume();

    /// <summary>
    /// Only X and Y are passed on, so a place at (3, 5, 1) is registered as (3, 5).
    /// </summary>
    public void RegisterTriggerLocation(TutorialFloorTriggerType type, Vector3 pos, EnviormentEffectType effect) =>
        Lights.Register(type, new(pos.X, pos.Y), effect);

    public void ClearRegisteredTriggerLocations() => Lights.ForgetPlaces();

    public void ClearSpawnedTutorialEffects() => Lights.HideAll();

    public void ShowTutorialEffects(params TutorialFloorTriggerType[] types) => Lights.Show(types);

    public void HideTutorialEffects(params TutorialFloorTriggerType[] types) => Lights.Hide(types);

    public void ClearTriggerLocations() => Lights.Clear();

    // The first camp.

    public void ShowCampGoddessStatueGuide() => CampGoals.ShowStatue();

    public void ShowCampNextAreaGuide() => CampGoals.ShowGate();

    /// <summary>
    /// Goes straight to the records and not through EndTutorialSequence, so it doesn't depend on
    /// which step is current.
    /// </summary>
    public void CompleteCampTutorial() => GameManager.Instance.LessonRecords.Finish(TaughtLesson.Camp);

    // Guides through stages.

    public bool RegisterStageGuide(StageGuideDefinition? definition) => Guides.Register(definition);

    public bool UnregisterStageGuide(string? guideId) => Guides.Unregister(guideId);

    public void ClearRegisteredStageGuides() => Guides.Clear();

    public int RegisteredStageGuideCount => Guides.Count;

    public StageGuideStartResult TryStartStageGuide(StageGuideDefinition? definition, SceneObject? target = null) =>
        Guides.TryStart(definition, target);

    /// <summary>
    /// Differs from AbortStageGuide only in the outcome it reports. A lesson that begins, or this
    /// manager being disabled, also stops a guide as Interrupted.
    /// </summary>
    public bool SkipStageGuide() => Guides.Stop(StageGuideOutcome.Skipped);

    public bool AbortStageGuide() => Guides.Stop(StageGuideOutcome.Interrupted);

    public bool IsStageGuideRunning => Guides.IsRunning;
    public string? ActiveStageGuideId => Guides.ActiveId;
    public StageGuideOutcome LastStageGuideOutcome => Guides.LastOutcome;
    public StageGuideStartResult LastStageGuideStartResult => Guides.LastStartResult;

    /// <summary>
    /// Handlers are kept by Guides itself, so subscribing here or there is the same, and a handler
    /// has to be removed with the delegate that was added.
    /// </summary>
    public event Action<StageGuideDefinition, StageGuideOutcome>? OnStageGuideFinished
    {
        add => Guides.Finished += value;
        remove => Guides.Finished -= value;
    }

    // The hero.

    public static void FlushPlayerInputs() => GameManager.Instance.ActivePlayer?.thisController.FlushInputsAndActions();

    /// <summary>
    /// Reaches all heroes, while FlushPlayerInputs touches only the active one. It acts on the
    /// controllers directly and doesn't go through the LessonHold of a running lesson.
    /// </summary>
    public static void ClearAllPlayerInputRestrictions()
    {
        foreach (Player hero in GameManager.AllPlayers)
            hero.thisController.SetInputRestriction(null, null);
    }
}
