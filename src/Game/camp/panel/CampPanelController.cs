using Engine;
using OutGame.IAP;

/// <summary>
/// The panel with the doors of the camp. `camp-panel.xml` has a line for each <see cref="CampDoor"/>, which says all
/// about it.
/// </summary>
public sealed partial class CampPanelController : Component
{
    public required FixedCanvasButtonBehaviour equipInventoryBtn,
        stoneBtn,
        astraBtn;

    public required Box shineCrystalGroup;

    /// <summary>The box around the doors of equipment, stones and Astra.</summary>
    public required Box underButtonsBox;
    public required CampDrawer drawer;
    public required CampGuests guests;

    /// <summary>
    /// Where keys begin: at the first door behind which something waits, or else at the first of all.
    /// </summary>
    public Button? FirstForKeys =>
        FindDoors()
            .Select(static door => door.Object.Need<FixedCanvasButtonBehaviour>())
            .Where(static door => door.Button.IsInReach)
            .OrderByDescending(static door => door.IsPinVisible)
            .FirstOrDefault()
            ?.Button;

    static BattlePanelController Battle => FixedCanvasManager.Instance.panels.battlePanelRoot;
    static CampDots Dots => Game.Own<CampDots>();

    public void RequestAllPinRefresh() => Look(null);

    public void RequestPinRefresh(CampPinTarget target) => Look(target);

    /// <summary>Can also be called while the camp isn't shown.</summary>
    public void SetPinVisible(CampPinTarget target, bool visible) => Dots.Set($"{target}", visible);

    public void RequestPostRedDotRefresh() => RequestPinRefresh(CampPinTarget.Post);

    public void SetPostRedDotVisible(bool visible) => SetPinVisible(CampPinTarget.Post, visible);

    /// <summary>
    /// Shows the doors that the player has by now. Called whenever he has finished a lesson or a stage.
    /// </summary>
    public void RefreshCampPanelVisibility()
    {
        List<CampDoor> doors = FindDoors();
        foreach (CampDoor door in doors)
            Show(door.Object, CampUnlocks.Has(door.when));
        shineCrystalGroup.Object.IsOn = CampUnlocks.Has(CampUnlock.FirstHero);
        underButtonsBox.Object.IsOn = doors.Exists(door =>
            door.Object.Parent == underButtonsBox.Object && door.Object.IsOn
        );
        CampReports.Tell(astraBtn.Object.IsOn, equipInventoryBtn.Object.IsOn, stoneBtn.Object.IsOn);
        ShowDots();
        guests.Refresh(); // Refreshes the drawer, too.
    }

    protected override void Enabled()
    {
        IAPManager.OnStoreProductsFetched += RefreshCampPanelVisibility;
        TutorialManager.Instance.OnTutorialStepCompleted += StepCompleted;
        Dots.Changed += ShowDots;
        RefreshCampPanelVisibility();
    }

    protected override void Disabled()
    {
        IAPManager.OnStoreProductsFetched -= RefreshCampPanelVisibility;
        TutorialManager.Instance.OnTutorialStepCompleted -= StepCompleted;
        Dots.Changed -= ShowDots;
    }

    void StepCompleted(TutorialStepType step)
    {
        // The first doors were hidden while the hero spoke.
        if (step is TutorialStepType.CampArrival)
            RefreshCampPanelVisibility();
    }

    void Show(SceneObject door, bool isShown)
    {
        if (door.IsOn == isShown)
            return;
        door.IsOn = isShown;
        if (isShown && door.IsActive)
            door.Get<NewDoor>()?.Show();
    }

    /// <param name="door">Null for all.</param>
    void Look(CampPinTarget? door)
    {
        var dots = new List<CampDot>();
        Object.GetAllInChildren(dots);
        foreach (CampDot dot in dots)
            if (door is null || dot.Door == door)
                dot.Look();
    }

    void ShowDots()
    {
        List<CampDoor> doors = FindDoors();
        // A door in the drawer needs the hint most, since it is hidden there. After those, the last doors of the panel.
        Game.Own<RewardDoors>().Choose(Enumerable.Reverse(doors).OrderBy(door => !drawer.IsSeldom(door)));
        foreach (CampDoor door in doors)
            door.ShowDot();
    }

    /// <summary>The doors are looked for each time, since the drawer moves them.</summary>
    List<CampDoor> FindDoors()
    {
        var doors = new List<CampDoor>();
        Object.GetAllInChildren(doors, alsoInactive: true);
        doors.RemoveAll(static door => !door.IsOfPanel);
        return doors;
    }
}
