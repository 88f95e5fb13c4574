/// <summary>Begins runs as the camp does, without its screens.</summary>
static class RunStart
{
    const int Gold = 5,
        Keys = 3,
        Pickaxes = 10,
        Blessings = 2;

    /// <summary>Begins a run behind a cover.</summary>
    /// <returns>Tells whether its first room stands.</returns>
    public static Func<bool> Enter(GameDriver driver, Action begin)
    {
        bool hasBegun = false;
        GameManager game = driver.Find<GameManager>();
        driver
            .Find<TransitionCanvasManager>()
            .TransitionOnly(() =>
            {
                begin();
                hasBegun = true;
            });
        return () => hasBegun && game.CurrentRoomPhase != GameManager.RoomPhase.None;
    }

    /// <summary>Gives the hero what he finds in the camp, where an altar and Hazel's counter wait.</summary>
    public static void Equip(GameDriver driver, Random chance, int moreBlessings = 0)
    {
        SaveLoadDataManager.InventoryRuntime purse = driver.Find<SaveLoadDataManager>().Runtime.inventory;
        purse.gold = Gold;
        purse.keys = Keys;
        purse.pickaxes = Pickaxes;
        for (int gift = 0; gift < Blessings + moreBlessings; gift++)
            WonBlessing.Lay(driver, chance);
    }
}
