using Audio.SFX;
using Engine;

/// <summary>Keeps the doors that are rarely needed behind an arrow. An empty one has no arrow.</summary>
public sealed class CampDrawer : Component
{
    const float RiseSeconds = 0.2f, BetweenSeconds = 0.03f, Rise = 40;

    public required Button menuDrawerToggleButton;
    public required Image menuDrawerArrowImage;
    public required Picture menuDrawerOpenSprite, menuDrawerCloseSprite;
    public required Box items;
    public bool menuDrawerStartOpen;

    Sequence? _rising;
    bool? _isOpen;

    public bool IsOpen => _isOpen ??= menuDrawerStartOpen;

    public void SetMenuDrawerOpen(bool open, bool playSfx)
    {
        _isOpen = open;
        if (playSfx) Sfx.Play(SfxId.UI_PopupSmallOpen);
        Refresh();
        if (open && IsActive) ShowRising();
    }

    /// <summary>After the rules have switched what lies in it.</summary>
    public void Refresh()
    {
        bool hasAny = false;
        foreach (SceneObject door in items.Object.Children) hasAny |= door.IsOn;
        menuDrawerToggleButton.Object.IsOn = hasAny;
        items.Object.IsOn = hasAny && IsOpen;
        menuDrawerArrowImage.picture = IsOpen ? menuDrawerCloseSprite : menuDrawerOpenSprite;
    }

    protected override void Created() => menuDrawerToggleButton.Clicked += OnClick_ToggleMenuDrawer;

    /// <summary>One after the other.</summary>
    void ShowRising()
    {
        _rising?.Kill(atEnd: true);
        _rising = Game.Tweens.Sequence(this);
        float at = 0;
        foreach (SceneObject door in items.Object.Children)
        {
            if (!door.IsOn || door.Get<Box>() is not { } box || door.Get<Group>() is not { } group) continue;
            Place(0);
            _rising.Insert(at, Game.Tweens.Run(door, RiseSeconds, Place));
            at += BetweenSeconds;

            void Place(float part) => (box.Shift, group.alpha) = (new(0, (part - 1) * Rise), part);
        }
        _rising.InRealTime();
    }

    // Whoever comes back finds all of it risen.
    protected override void Disabled() => _rising?.Kill(atEnd: true);

    void OnClick_ToggleMenuDrawer() => SetMenuDrawerOpen(!IsOpen, playSfx: true);
}
