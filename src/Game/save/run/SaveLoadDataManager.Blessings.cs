public partial class SaveLoadDataManager
{
    SavedBlessings? _blessings;
    CampBoard? _campBoard;

    public SavedBlessings Blessings => _blessings ??= new(this);
    public CampBoard CampBoard => _campBoard ??= new(this);

    public void SyncBlessingsFromPlayer(Player player) => Blessings.TakeFrom(player);

    /// <summary>The board that is filled is the one that is played on; with both empty, the one with more curses.</summary>
    public static void ReconcileRuntimeBingoSizeWithPopulatedArrays(RunRuntime runtime)
    {
        int filled = CountNonEmptyStringSlots(runtime.bingo).CompareTo(CountNonEmptyStringSlots(runtime.bingo3x3));
        bool isEmpty = filled == 0 && CountNonEmptyStringSlots(runtime.bingo) == 0;
        int larger = isEmpty ? CountTrueInBoolArray(runtime.cursedSlots).CompareTo(CountTrueInBoolArray(runtime.cursedSlots3x3)) : filled;
        if (larger != 0) runtime.bingoSize = larger > 0 ? 4 : 3;
        else if (runtime.bingoSize != 4) runtime.bingoSize = 3;
    }
}
