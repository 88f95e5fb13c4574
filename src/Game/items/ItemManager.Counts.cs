/// <summary>Tells how many of a thing the player has now.</summary>
public partial class ItemManager
{
    public event Action<ItemIDType, int>? OnItemCountChanged;

    /// <summary>For a count that was changed elsewhere, as by an answer of the server.</summary>
    public void NotifyItemCountChanged(ItemIDType item, int count) => OnItemCountChanged?.Invoke(item, count);

    /// <summary>After the save or the server has changed things behind its back: all that show a count read it again.</summary>
    public void BootFromSave(bool emitEvents)
    {
        if (!emitEvents) return;
        NotifyGoldChanged();
        NotifyKeysChanged();
        NotifyPickaxesChanged();
    }
}
