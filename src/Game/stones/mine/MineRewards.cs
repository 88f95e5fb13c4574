using Engine;

/// <summary>What the mine gives on each floor. Without settings of its own, it pays by the first rules.</summary>
sealed class MineRewards
{
    readonly HiddenMineRewardTable _first = HiddenMineRewardTable.CreateDefault();

    public static HiddenMineRewardTable Table =>
        StoneManager.Instance.Settings?.HiddenMineRewards ?? Game.Own<MineRewards>()._first;
}
