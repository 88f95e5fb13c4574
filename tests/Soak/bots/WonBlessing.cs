/// <summary>Gives a hero blessings without an altar.</summary>
static class WonBlessing
{
    /// <summary>Gives him that blessing in a random grade, without putting it on the board.</summary>
    public static void Give(PlayerBlesses owned, Bless record, Random chance)
    {
        var blessing = new BlessInstance(record, -1);
        blessing.SetBaseGrade(chance.Next(BlessInstance.HighestGrade + 1));
        owned.AddBlessing(blessing);
        owned.ReapplyAllBuffs();
    }

    /// <summary>Puts a random blessing into the first free slot, if there is one.</summary>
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
        int[] free =
        [
            .. Enumerable
                .Range(0, state.Length)
                .Where(slot => state.At(slot) is null && !board.Curses.IsSlotCursed(slot)),
        ];
        if (all.Count == 0 || free.Length == 0 || GameManager.Instance.ActivePlayer is not { } hero)
            return;
        var won = new BlessInstance(all[chance.Next(all.Count)], 1);
        state.Put(free[0], won);
        driver.Find<BlessManager>().ConfirmBlessingPlacement(hero, won, null, state);
    }
}
