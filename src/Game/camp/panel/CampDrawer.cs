using Audio.SFX;
using Engine;

/// <summary>Keeps the doors that are rarely needed behind an arrow. An empty one has no arrow.</summary>
public sealed class CampDrawer : Component
{
    public required Button menuDrawerToggleButton;
    public required Image menuDrawerArrowImage;
    public required Picture menuDrawerOpenSprite, menuDrawerCloseSprite;
    public required Box items;
    public bool menuDrawerStartOpen;

    bool? _isOpen;

    public bool IsOpen => _isOpen ??= menuDrawerStartOpen;

    public void SetMenuDrawerOpen(bool open, bool playSfx)
    {
        _isOpen = open;
        if (playSfx) Sfx.Play(SfxId.UI_PopupSmallOpen);
        Refresh();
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

    void OnClick_ToggleMenuDrawer() => SetMenuDrawerOpen(!IsOpen, playSfx: true);
}
