/// <summary>Finds what the mine gives on each floor.</summary>
static class MineRewards
{
    public static HiddenMineRewardTable Table => StoneManager.Instance.Settings.HiddenMineRewards;

    /// <summary>Members find everything twice.</summary>
    public static bool AreDouble => ShopManager.Instance.Members.Has(Membership.Mining);

    /// <summary>How many of the item the player finds in a rock of his floor that holds some.</summary>
    public static int InRock(ItemIDType item) =>
        Table.GetRowForFloor(HiddenMineLocalState.FloorProgress).InRock(item) * (AreDouble ? 2 : 1);
}
