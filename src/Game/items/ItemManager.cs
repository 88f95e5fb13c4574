/// <summary>What the hero of a run carries in its bag.</summary>
public partial class ItemManager : Singleton<ItemManager>
{
    public int Pickaxes => SaveLoadDataManager.Instance?.Runtime.inventory.pickaxes ?? 0;
}
