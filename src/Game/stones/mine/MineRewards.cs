using Engine;

/// <summary>
/// Finds what the mine gives on each floor: in the stones' settings, or without any in a built-in table.
/// </summary>
sealed class MineRewards
{
    readonly HiddenMineRewardTable _builtIn = HiddenMineRewardTable.CreateDefault();

    public static HiddenMineRewardTable Table =>
        StoneManager.Instance.Settings?.HiddenMineRewards ?? Game.Own<MineRewards>()._builtIn;
}
