using Engine;

/// <summary>
/// The buttons that lead out of a practice and of the hidden mine, and what the HUD shows in the mine instead of the
/// usual.
/// </summary>
public sealed class SpecialExits : Component
{
    public required Button practiceExitButton;

    /// <summary>Part of what the mine shows.</summary>
    public required Button mineExitButton;
    public required Box stoneBelt;
    public required HudPanels panels;

    bool _forcePracticeExitVisible;

    static bool IsInHiddenMine =>
        GameManager.Instance.CurrentState != GameManager.GameState.Camp
        && (
            SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.StoneDaily
            || SaveLoadDataManager.Instance.CurrentStage == StageType.StoneDaily
        );

    public void SetPracticeModeActive(bool active)
    {
        _forcePracticeExitVisible = active;
        practiceExitButton.isPressable = true;
        Refresh();
    }

    public void Refresh() => Show(IsInHiddenMine);

    protected override void Created()
    {
        practiceExitButton.Clicked += Leave;
        mineExitButton.Clicked += Leave;
    }

    protected override void Enabled() => panels.Chosen += Refresh;

    protected override void Started() => Refresh();

    protected override void Disabled() => panels.Chosen -= Refresh;

    void Show(bool isMine)
    {
        stoneBelt.Object.IsOn = isMine;
        panels.battlePanelRoot.SetHiddenMineSectionsHidden(isMine);
        practiceExitButton.Object.IsOn = _forcePracticeExitVisible && !isMine;
    }

    void Leave()
    {
        GameManager game = GameManager.Instance;
        if (game.onTransition)
            return;
        practiceExitButton.isPressable = false;
        Show(isMine: false);
        game.RequestExitSpecialModeToCampImmediate();
    }
}
