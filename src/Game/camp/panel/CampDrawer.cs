using Audio.SFX;
using Engine;

/// <summary>
/// Keeps rarely needed doors behind an arrow, which has a dot while one of them has one. An empty drawer has no arrow.
/// A door to which a new reward leads is moved out of the drawer, so that the player finds it.
/// </summary>
public sealed class CampDrawer : Component
{
    const int LeastColumns = 3,
        MostRows = 3;
    const float RiseSeconds = 0.2f,
        BetweenSeconds = 0.03f,
        Rise = 40;

    public required Button menuDrawerToggleButton;
    public required Image menuDrawerArrowImage;
    public required Picture menuDrawerOpenSprite,
        menuDrawerCloseSprite;
    public required Box items;
    public bool menuDrawerStartOpen;

    /// <summary>The dot over the arrow.</summary>
    public required Box dot;

    /// <summary>The doors of the drawer. A wide window has room for them on the shelf.</summary>
    public Box[] seldom = [];
    public required Box shelf;

    Sequence? _rising;
    bool? _isOpen,
        _isWide;

    /// <summary>The word on the door that lies outside because a reward leads to it.</summary>
    TextRecord? _atHand;

    public bool IsOpen => _isOpen ??= menuDrawerStartOpen;

    /// <summary>Whether the door belongs in the drawer, even if it lies outside now.</summary>
    public bool IsSeldom(CampDoor door) => Array.Exists(seldom, box => box.Object == door.Object);

    public void SetMenuDrawerOpen(bool open, bool playSfx)
    {
        _isOpen = open;
        if (playSfx)
            Sfx.Play(SfxId.UI_PopupSmallOpen);
        Refresh();
        if (open && IsActive)
            ShowRising();
    }

    /// <summary>Called when doors in the drawer were switched on or off.</summary>
    public void Refresh()
    {
        Sort();
        int doors = items.Object.Children.Count(static door => door.IsOn);
        bool hasAny = doors > 0;
        // More rows would cover the things above the drawer.
        items.Object.Need<GridLayout>().columns = Math.Max(LeastColumns, (doors + MostRows - 1) / MostRows);
        menuDrawerToggleButton.Object.IsOn = hasAny;
        items.Object.IsOn = hasAny && IsOpen;
        menuDrawerArrowImage.picture = IsOpen ? menuDrawerCloseSprite : menuDrawerOpenSprite;
    }

    protected override void Created() => menuDrawerToggleButton.Clicked += OnClick_ToggleMenuDrawer;

    protected override void Update()
    {
        if (Sort())
            Refresh();
        dot.Object.IsOn = NoteDots();
    }

    // Ended here. Otherwise the doors would be stuck halfway when the camp is shown again.
    protected override void Disabled() => _rising?.Kill(atEnd: true);

    /// <summary>
    /// Notes which dots the player has seen in the open drawer. Such a dot is no news until it has gone and come back.
    /// </summary>
    /// <returns>Whether there is a dot that he hasn't seen.</returns>
    bool NoteDots()
    {
        HashSet<string> seen = Game.Own<CampDots>().SeenInDrawer;
        bool hasNews = false;
        IReadOnlyList<SceneObject> doors = items.Object.Children;
        for (int i = 0; i < doors.Count; i++)
        {
            // Guests of one kind share the name of their door, but not their title.
            string name = doors[i].Get<CampGuestDoor>()?.Guest?.Title ?? doors[i].Name;
            if (!doors[i].IsOn || !doors[i].Need<FixedCanvasButtonBehaviour>().IsPinVisible)
                seen.Remove(name);
            else if (IsOpen)
                seen.Add(name);
            else
                hasNews |= !seen.Contains(name);
        }
        return hasNews;
    }

    /// <summary>Puts each door where it belongs. False when nothing has changed since the last time.</summary>
    bool Sort()
    {
        bool isWide = WhenWide.IsWide(Game.Screens);
        TextRecord? atHand = Game.Own<RewardDoors>().Word;
        if (_isWide == isWide && _atHand == atHand)
            return false;
        _isWide = isWide;
        _atHand = atHand;
        for (int i = 0; i < seldom.Length; i++)
            seldom[i].Object.SetParent(isWide ? shelf.Object : items.Object, i);
        // The door is put below the others, so that none of them moves. The lambda reads the field instead of the
        // local: capturing the local would allocate memory in each step.
        if (!isWide && atHand is not null)
            Array.Find(seldom, door => door.Object.Need<CampDoor>().Word == _atHand)?.Object.SetParent(shelf.Object);
        return true;
    }

    /// <summary>The buttons rise one after the other.</summary>
    void ShowRising()
    {
        _rising?.Kill(atEnd: true);
        _rising = Game.Tweens.Sequence(this);
        float at = 0;
        foreach (SceneObject door in items.Object.Children)
        {
            if (!door.IsOn)
                continue;
            Box box = door.Need<Box>();
            Group group = door.Need<Group>();
            Place(0);
            _rising.Insert(at, Game.Tweens.Run(door, RiseSeconds, Place));
            at += BetweenSeconds;

            void Place(float part)
            {
                box.Shift = new(0, (part - 1) * Rise);
                group.alpha = part;
            }
        }
        _rising.InRealTime();
    }

    void OnClick_ToggleMenuDrawer() => SetMenuDrawerOpen(!IsOpen, playSfx: true);
}
