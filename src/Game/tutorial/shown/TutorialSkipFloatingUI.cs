using Engine;

/// <summary>
/// The button that skips the first lessons and leads into the camp. It asks for a second press, since the first one may
/// have been an accident.
/// </summary>
public sealed class TutorialSkipFloatingUI : Component
{
    const float AsksSeconds = 5,
        DoubleClickSeconds = 0.3f;

    public required Button skipButton;
    public required Text label;
    public required Group canvasGroup;

    bool _isVisible,
        _resumeAfterElevatorTransition;

    /// <summary>Whether the next press skips the lessons.</summary>
    bool _isAsking;
    double _askedAt;

    public void Show()
    {
        if (!TutorialManager.IsTutorialStage)
            return;
        _resumeAfterElevatorTransition = false;
        Object.IsOn = true;
        SetVisible(true);
    }

    public void Hide()
    {
        _resumeAfterElevatorTransition = false;
        SetVisible(false);
        Object.IsOn = false;
    }

    /// <summary>Hides the button until the next room begins.</summary>
    public void SuspendForElevatorTransition()
    {
        if (!_isVisible)
            return;
        _resumeAfterElevatorTransition = true;
        SetVisible(false);
    }

    public void OnClickSkip()
    {
        if (_isVisible)
            GameManager.Instance.SkipTutorialAndStartPrison();
    }

    protected override void Created() => skipButton.Clicked += Press;

    protected override void Enabled() => EventManager.Instance.OnRoomStart += HandleRoomStart;

    protected override void Disabled() => EventManager.Instance.OnRoomStart -= HandleRoomStart;

    protected override void LateUpdate()
    {
        ShowIfAlone();
        if (_isAsking && Clock.IsRealOver(_askedAt + AsksSeconds))
            Ask(false);
    }

    void Press()
    {
        if (!_isAsking)
            Ask(true);
        else if (Clock.IsRealOver(_askedAt + DoubleClickSeconds))
            OnClickSkip();
    }

    void Ask(bool isAsking)
    {
        (_isAsking, _askedAt) = (isAsking, Clock.RealTime);
        label.Show(isAsking ? "lesson.skip.again" : "lesson.skip.all");
    }

    void HandleRoomStart(Room room)
    {
        bool isTaught = TutorialManager.IsTutorialStage;
        if (isTaught && !_resumeAfterElevatorTransition)
            return;
        _resumeAfterElevatorTransition = false;
        SetVisible(isTaught);
    }

    void SetVisible(bool visible)
    {
        _isVisible = visible;
        // A press in one room and one in the next don't belong together.
        if (!visible)
            Ask(false);
        // The first LateUpdate comes a step later. Until then the button would be seen over an open screen.
        ShowIfAlone();
    }

    /// <summary>
    /// Hides the button while a screen is open, which has buttons of its own. The karma cards have one that also skips
    /// something.
    /// </summary>
    void ShowIfAlone()
    {
        // In a narrow window the name of the stage appears in the place of the button.
        bool isUnderName =
            TransitionCanvasManager.Instance.IsStageAnnouncementVisible && !WhenWide.IsWide(Game.Screens);
        canvasGroup.ShowAt(_isVisible && UIManager.Instance.CurrentOpenPopup is null && !isUnderName ? 1 : 0);
    }
}
