public partial class SaveLoadDataManager
{
    /// <summary>The preparations for the next run, made in the camp.</summary>
    public sealed class HubPreparationSnapshot
    {
        public PlayerSave player = new();
        public RunInventory inventory = new();
        public int campBlessSeed;
        public bool campTempleBlessingConsumedThisCycle;
    }
}
