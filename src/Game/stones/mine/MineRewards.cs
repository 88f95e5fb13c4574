/// <summary>Finds what the mine gives on each floor.</summary>
static class MineRewards
{
    public static HiddenMineRewardTable Table => StoneManager.Instance.Settings.HiddenMineRewards;
}
