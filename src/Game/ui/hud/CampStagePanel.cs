using Engine;

/// <summary>
/// Names the next stage to a hero who stands still in the camp, who has just arrived, or who stands beside the gate.
/// All three share one panel, which is seen or not.
/// </summary>
public sealed class CampStagePanel : Component
{
    public required DungeonStagePanelController dungeonStagePanel;

    /// <summary>Real seconds of standing still.</summary>
    public float campIdleStagePanelDelay = 3;

    double _stillSince;
    bool _isShown;

    /// <summary>Whether the hero's arrival or his standing still has shown the panel, and not the gate.</summary>
    bool _isShownByItself;

    /// <summary>Whether the hero has just arrived, and the panel is to come as soon as possible.</summary>
    bool _isDue;

    public void Show()
    {
        if (_isShown || !SaveLoadDataManager.Instance.IsCampTutorialDone)
            return;
        _isShown = true;
        FixedCanvasManager.Instance.SetRootAlpha(1);
        dungeonStagePanel.Show();
    }

    public void Hide()
    {
        if (!_isShown)
            return;
        _isShown = false;
        dungeonStagePanel.Hide();
    }

    public void HideImmediate()
    {
        _isShown = false;
        dungeonStagePanel.HideImmediate();
    }

    /// <summary>Shows the panel as soon as nothing is in its way, unless the hero moves before.</summary>
    public void RequestOnArrival() => _isDue = true;

    protected override void Disabled() => Reset();

    protected override void Update()
    {
        GameManager game = GameManager.Instance;
        if (
            game.CurrentState != GameManager.GameState.Camp
            || game.CurrentRoom is not { Type: RoomType.Lobby }
            || game.ActivePlayer is not { MoveSystem: var mover }
        )
        {
            Reset();
            return;
        }
        if (mover.IsMoving)
            _isDue = false;
        if (IsInTheWay() || mover.IsMoving)
        {
            HideAgain();
            return;
        }
        bool hasStoodStill = Clock.IsRealOver(_stillSince + campIdleStagePanelDelay);
        if (_isShownByItself || !(_isDue || hasStoodStill))
            return;
        _isDue = false;
        _isShownByItself = true;
        Show();
    }

    static bool IsInTheWay() =>
        GameManager.Instance.InGamePlayPauseCheck()
        || UIManager.Instance.CurrentOpenPopup is not null
        || TransitionCanvasManager.Instance.IsCovered
        // The panel brings the whole HUD back, which would cover the words of a lesson.
        || TutorialManager.Instance.IsRunningSequence
        || PopupCanvasManager.Instance.blessingInfoVisController.IsVisible
        || !SaveLoadDataManager.Instance.IsCampTutorialDone;

    void HideAgain()
    {
        _stillSince = Clock.RealTime;
        if (!_isShownByItself)
            return;
        _isShownByItself = false;
        Hide();
    }

    void Reset()
    {
        _isDue = false;
        HideAgain();
    }
}
