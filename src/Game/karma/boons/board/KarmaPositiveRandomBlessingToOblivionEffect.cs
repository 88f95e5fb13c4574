/// <summary>Some blessings of the board match everything from now on.</summary>
public sealed class KarmaPositiveRandomBlessingToOblivionEffect : KarmaPositiveGiftEffect
{
    public required int count;

    public override object[] GetDescriptionArguments() => [count];

    /// <summary>
    /// The card needs as many convertible blessings as it promises: with a count of 2, a single one
    /// isn't enough.
    /// </summary>
    protected override bool IsWorthIt => CanConvert(count);

    public static bool CanConvert(int blessings) =>
        UnlikeOn(BingoManager.Instance.GetCurrentBoardState()).Count >= blessings;

    /// <param name="choose">Chooses among the blessings on the board that don't match everything yet.</param>
    public static void Convert(Player player, Func<List<BlessInstance>, IEnumerable<BlessInstance>> choose)
    {
        BingoManager bingo = BingoManager.Instance;
        BlessInstance?[,] board = bingo.GetCurrentBoardState();
        // Fixed in an array, since a lazy choice would be run again for the loop and might pick
        // others than those counted.
        BlessInstance[] chosen = [.. choose(UnlikeOn(board))];
        if (chosen.Length == 0)
            return;
        foreach (BlessInstance blessing in chosen)
            blessing.ConvertToOblivion();
        // The blessings were changed in place, so the same board is handed back to let the board
        // manager take note of them.
        bingo.UpdateBoardState(board);
        // Comes last, so that the save gets the blessings with their new tag.
        SaveLoadDataManager.Instance.SyncBlessingsFromPlayer(player);
    }

    /// <summary>
    /// Reads the board slot by slot; OfType drops the empty ones, because it skips null.
    /// </summary>
    static List<BlessInstance> UnlikeOn(BlessInstance?[,] board) =>
        [
            .. Enumerable
                .Range(0, board.Length)
                .Select(slot => board.At(slot))
                .OfType<BlessInstance>()
                .Where(blessing => !blessing.ActiveTags.Contains(BlessTag.Oblivion)),
        ];

    protected override void Give(Player hero) => Convert(hero, unlike => Draws.PickSome(unlike, count));
}
