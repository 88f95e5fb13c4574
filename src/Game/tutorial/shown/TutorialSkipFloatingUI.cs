using Engine;

/// <summary>
/// The button that leaves out the first lessons, and leads into the camp. It asks for a second press, since the first
/// one may have been meant for the room.
/// </summary>
public sealed class TutorialSkipFloatingUI : Component
{
    const float AsksSeconds = 5,
        DoubleClickSeconds = 0.3f;

    public required Button skipButton;
    public required Text label;
    public required Group canvasGroup;

    bool _isVisible,
        _resumeAfterElevatorTransition,
        _isAsking;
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

    /// <summary>The button rests until the next room begins.</summary>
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

    protected override void Created()
    {
        skipButton.Clicked += Press;
        ShowIfAlone();
    }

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
        // What was asked in one room isn't answered in the next.
        if (!visible)
            Ask(false);
        ShowIfAlone();
    }

    /// <summary>
    /// Hides the button behind open screens, which have buttons of their own. The way past karma cards could even be
    /// taken for this one.
    /// </summary>
    void ShowIfAlone()
    {
        // In a narrow window the name of the place is read where it lies.
        bool isUnderName =
            TransitionCanvasManager.Instance.IsStageAnnouncementVisible && !WhenWide.IsWide(Game.Screens);
        canvasGroup.ShowAt(_isVisible && UIManager.Instance.CurrentOpenPopup is null && !isUnderName ? 1 : 0);
    }
}
