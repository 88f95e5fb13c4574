/// <summary>Gold and keys of the run, and who is told when they change.</summary>
public partial class ItemManager
{
    public event Action<int>? OnGoldChanged, OnKeysChanged, OnPickaxesChanged;

    public int Gold => SaveLoadDataManager.Instance?.Runtime.inventory.gold ?? 0;
    public int Keys => SaveLoadDataManager.Instance?.Runtime.inventory.keys ?? 0;

    /// <summary>For amounts that were changed elsewhere.</summary>
    public void NotifyGoldChanged() => OnGoldChanged?.Invoke(Gold);
    public void NotifyKeysChanged() => OnKeysChanged?.Invoke(Keys);
    public void NotifyPickaxesChanged() => OnPickaxesChanged?.Invoke(Pickaxes);
}
