/// <summary>What the karma shop does to the board of the coming run.</summary>
public partial class KarmaManager
{
    /// <summary>The blessings that only the shop sells.</summary>
    public static IReadOnlyList<int> ResonanceStoneBlessIds { get; } =
    [
        (int)ItemIDType.ResonanceStoneTime,
        (int)ItemIDType.ResonanceStoneChance,
        (int)ItemIDType.ResonanceStoneScale,
        (int)ItemIDType.ResonanceStonePower,
    ];

    /// <summary>
    /// Whether curses were lifted since the hero came home. If none is left by then, the board stays without.
    /// </summary>
    public static bool HasSessionCurseRemovalCommitted =>
        SaveLoadDataManager.Instance.ActiveRun.inventory.karmaShopSessionCursesRemovedCount > 0;

    public static bool IsResonanceStoneBlessId(int blessItemId) => ResonanceStoneBlessIds.Contains(blessItemId);

    /// <summary>Keeps a lifted curse from coming back with the next start of the game.</summary>
    public static void RecordLegitimateCurseRemoval(int index)
    {
        if (index < 0)
            return;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        save.ActiveRun.inventory.karmaShopSessionCursesRemovedCount++;
        save.Camp.Board.ForgetCurse(index);
        save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
    }
}
