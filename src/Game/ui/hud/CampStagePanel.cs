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
    bool _isShown,
        _isShownByItself,
        _isDue;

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
        // The panel would bring back the whole HUD, over whoever speaks.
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
