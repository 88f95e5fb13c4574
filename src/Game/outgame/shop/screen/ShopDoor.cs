using Engine;

/// <summary>A tab that leads to a page of the shop. The tab of the open page stands out.</summary>
public sealed class ShopDoor : Component
{
    const float LockedAlpha = 0.45f;

    public required Text label;
    public required Box here,
        pin;
    public required Group face;
    public required TextStyle chosenStyle,
        otherStyle;

    public bool HasNews
    {
        set => pin.Object.IsOn = value;
    }

    /// <summary>Locked as long as its page isn't open for this player.</summary>
    public bool IsLocked
    {
        set
        {
            Object.Need<Button>().isPressable = !value;
            face.alpha = value ? LockedAlpha : 1;
        }
    }

    public void Show(bool isOpen)
    {
        here.Object.IsOn = isOpen;
        label.style = isOpen ? chosenStyle : otherStyle;
    }
}
