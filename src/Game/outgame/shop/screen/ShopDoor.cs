using Engine;

/// <summary>A tab that leads to a page of the shop. The tab of the open page stands out.</summary>
public sealed class ShopDoor : Component
{
    const float LockedAlpha = 0.45f;

    public ShopTab tab;

    /// <summary>The file of its page.</summary>
    public Template? opens;

    public required Text label;

    /// <summary>What unlocks the page.</summary>
    public required Text opensWith;
    public required Box here,
        icon,
        pin;
    public required Group face;
    public required TextStyle chosenStyle,
        otherStyle;

    /// <summary>Null until the page was opened for the first time.</summary>
    public SceneObject? Page { get; private set; }

    /// <param name="pages">Where the page is made.</param>
    public void Show(bool isOpen, Box pages)
    {
        here.Object.IsOn = isOpen;
        label.style = isOpen ? chosenStyle : otherStyle;
        if (isOpen)
            Page ??= (opens ?? throw new InvalidOperationException($"{Object.Name} opens no page")).Copy(pages.Object);
        Page?.IsOn = isOpen;
    }

    protected override void Enabled()
    {
        bool isUnlocked = ShopUI.IsUnlocked(tab);
        Object.Need<Button>().isPressable = isUnlocked;
        face.alpha = isUnlocked ? 1 : LockedAlpha;
        (icon.Object.IsOn, opensWith.Object.IsOn) = (isUnlocked, !isUnlocked);
        int stage = CampUnlocks.StageFor(CampUnlock.ThirdStage);
        opensWith.WriteBy(() => $"<sprite=icons/lock> {Game.Of<Texts>().Format("stone.opens", stage)}");
        ShopNews.Changed += ShowNews;
        ShowNews();
    }

    protected override void Disabled() => ShopNews.Changed -= ShowNews;

    void ShowNews() => pin.Object.IsOn = ShopNews.IsOn(tab);
}
