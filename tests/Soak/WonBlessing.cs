/// <summary>A hero wins a blessing and lays it on the first free slot, without asking anybody.</summary>
static class WonBlessing
{
    public static void Lay(GameDriver driver, Random chance)
    {
        BingoManager board = driver.Find<BingoManager>();
        BlessInstance?[,] state = board.GetCurrentBoardState();
        List<Bless> all =
        [
            .. driver
                .Find<SaveLoadDataManager>()
                .Server.unlockedBlessingItemIds.Select(id => DataManager.Instance.ItemDB.GetItemByID(id))
                .OfType<Bless>(),
        ];
        // Slots count row by row through the board: with three columns, slot 4 is [1, 1]. The
        // explicit -1 is needed because the usual default, 0, is itself a slot.
        int free = Enumerable
            .Range(0, state.Length)
            .FirstOrDefault(
                slot => state.Cast<BlessInstance?>().ElementAt(slot) is null && !board.Curses.IsSlotCursed(slot),
                -1
            );
        // This has to come before the draw: with an empty list, Next(0) gives 0 and the index
        // would throw.
        if (all.Count == 0 || free < 0 || GameManager.Instance.ActivePlayer is not { } hero)
            return;
        var won = new BlessInstance(all[chance.Next(all.Count)], 1);
        state.Put(free, won);
        driver.Find<BlessManager>().ConfirmBlessingPlacement(hero, won, null, state);
    }
}
