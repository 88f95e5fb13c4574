using Engine;

/// <summary>What the hero of a run carries in its bag.</summary>
public partial class ItemManager
{
    public static ItemManager? Instance => Game.Find<ItemManager>();

    public int Pickaxes => SaveLoadDataManager.Instance?.Runtime.inventory.pickaxes ?? 0;
}
