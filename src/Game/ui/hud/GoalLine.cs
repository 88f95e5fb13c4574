using Engine;

/// <summary>
/// The line that names the next goal. It is seen in the camp, and during the tutorial also in fights. Special runs have
/// no goals.
/// </summary>
public sealed class GoalLine : Component
{
    /// <summary>The line in the camp.</summary>
    public required MilestoneDisplay milestoneDisplay;

    /// <summary>The line for lessons outside of the camp.</summary>
    public required MilestoneDisplay lessonDisplay;
    public required HudPanels panels;

    static bool HasGoals => GameManager.Instance.Mode is null;

    public void Show(string title, string description)
    {
        if (HasGoals)
            milestoneDisplay.Show(title, description);
    }

    public void ShowKey(string key) => Write(() => milestoneDisplay.ShowDescriptionKey(key));

    public void ShowRaw(string description) => Write(() => milestoneDisplay.ShowDescriptionRaw(description));

    /// <summary>Shows the goal of a lesson, also outside of the camp.</summary>
    public void ShowLesson(string key)
    {
        bool isInCamp = panels.IsCampShown;
        lessonDisplay.ShowDescriptionKey(isInCamp ? "" : key);
        lessonDisplay.SetCampHudVisible(!isInCamp);
        if (isInCamp && key.Length > 0)
            ShowKey(key);
    }

    /// <summary>Hides the line in modes without goals.</summary>
    public void Refresh() => milestoneDisplay.Object.IsOn = HasGoals;

    /// <summary>Names the next stage while the camp is seen. In the tutorial the goal of the lesson stays.</summary>
    public void ShowNextStage()
    {
        Refresh();
        bool isSeen = HasGoals && panels.IsCampShown;
        milestoneDisplay.SetCampHudVisible(isSeen);
        // The line of a lesson may have been set before the camp was seen.
        if (panels.IsCampShown)
            lessonDisplay.SetCampHudVisible(false);
        if (isSeen && !TutorialManager.Instance.IsTutorialActive)
            milestoneDisplay.ShowDescriptionKey(
                PopupCanvasManager.Instance.tutorialMilestoneUI.GetCurrentStageClearQuestKey()
            );
    }

    protected override void Enabled() => panels.Chosen += ShowNextStage;

    protected override void Started() => ShowNextStage();

    protected override void LateUpdate()
    {
        TutorialMilestoneUI announcement = PopupCanvasManager.Instance.tutorialMilestoneUI;
        milestoneDisplay.IsAnnounced = announcement.IsActive;
        // Outside of the camp the large announcement lies exactly over this line, unless it has moved away.
        lessonDisplay.IsAnnounced = announcement.IsActive && announcement.IsBesideItsPlace;
        // In a wide window the line lies beside the room, and hides nothing of it.
        MakeRoom(
            lessonDisplay.HasGoal && !WhenWide.IsWide(Game.Screens)
                ? lessonDisplay.Object.Need<Box>().AreaOnCanvas
                : null
        );
    }

    protected override void Disabled()
    {
        panels.Chosen -= ShowNextStage;
        MakeRoom(null);
    }

    void Write(Action write)
    {
        if (!HasGoals)
            return;
        write();
        if (panels.IsCampShown)
            milestoneDisplay.SetCampHudVisible(true);
    }

    static void MakeRoom(Area? goal)
    {
        if (CameraController.TryGetInstance(out CameraController? camera))
            camera.Goal = goal;
    }
}
