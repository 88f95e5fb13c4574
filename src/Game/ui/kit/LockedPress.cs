using Engine;

/// <summary>
/// Notices presses on a button that is still locked, so that its screen can say what is missing. In the screen's file
/// it has to stand before the button, since the first component that takes a press gets it.
/// </summary>
public sealed class LockedPress : Touchable
{
    /// <summary>Keys lead to the button although it is locked, so that they can ask, too.</summary>
    public bool isForKeys;

    public event Action? Pressed;

    public override bool TakesPresses => !Object.Need<Button>().isPressable;

    /// <summary>Lets the press show the item that the player lacks; null for none.</summary>
    public void Tell(Func<ItemIDType?> missing) =>
        Pressed += () =>
        {
            if (missing() is { } item)
                PopupCanvasManager.Instance.OpenItemSubPopup(
                    DataManager.Instance.ItemDB.GetItemByID((int)item),
                    Object.Get<Box>()
                );
        };

    protected override void Click(Pointer pointer) => Pressed?.Invoke();
}
