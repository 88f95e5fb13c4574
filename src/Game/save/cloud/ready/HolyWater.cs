/// <summary>
/// Hazel's holy water lifts curses of the camp's board. When goods and board come from different saves, it lifts as
/// many as were bought, and those that are gone from this board count. If a run has used the water up, they stay away
/// from the next one, too: nobody knows any more where they were.
/// </summary>
static class HolyWater
{
    /// <summary>For how many curses there was water, also if it has lifted them already.</summary>
    public static int BoughtIn(RunInventory goods) =>
        goods.karmaShopPendingCurseRemovals + goods.karmaShopSessionCursesRemovedCount;

    /// <param name="lifted">How many curses are gone from the board that goes on.</param>
    public static void Pour(RunInventory goods, int bought, int lifted)
    {
        goods.karmaShopSessionCursesRemovedCount = Math.Min(lifted, bought);
        goods.karmaShopPendingCurseRemovals = bought - goods.karmaShopSessionCursesRemovedCount;
    }
}
