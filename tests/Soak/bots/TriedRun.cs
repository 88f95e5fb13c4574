/// <summary>Begins runs as the camp does, without its screens.</summary>
static class TriedRun
{
    const int Gold = 5,
        Keys = 3,
        Pickaxes = 10,
        Blessings = 2;

    /// <summary>Begins a run behind a cover, as the gate does.</summary>
    /// <returns>Becomes true once the first room is there.</returns>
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

    /// <summary>Gives the hero what he would have got in the camp, from its altar and at Hazel's counter.</summary>
    public static void Equip(GameDriver driver, Random chance, int moreBlessings = 0)
    {
        ItemManager purse = driver.Find<ItemManager>();
        purse.AddGold(Gold - purse.Gold);
        purse.AddKeys(Keys - purse.Keys);
        purse.AddPickaxes(Pickaxes - purse.Pickaxes);
        for (int gift = 0; gift < Blessings + moreBlessings; gift++)
            WonBlessing.Lay(driver, chance);
    }
}
