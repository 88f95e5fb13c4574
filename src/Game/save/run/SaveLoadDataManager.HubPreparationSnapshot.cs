public partial class SaveLoadDataManager
{
    /// <summary>What the camp has prepared for the next run.</summary>
    public sealed class HubPreparationSnapshot
    {
        public PlayerSave player = new();
        public RunInventory inventory = new();
        public int campBlessSeed;
        public bool campTempleBlessingConsumedThisCycle;
    }
}
