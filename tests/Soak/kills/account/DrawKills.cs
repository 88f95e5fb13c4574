using OutGame.Backend;

/// <summary>
/// A player draws ten pieces of equipment again and again over a bad line, and the power fails at random moments
/// between his press and the result. In the end he must have seen everything that he paid for, and paid for everything
/// that he has.
/// </summary>
sealed class DrawKills(int kills, int seed) : PowerCuts(kills, seed)
{
    const int Stones = 1_000_000,
        AtOnce = 10,
        LongestLifeSeconds = 30;

    readonly List<string> _seen = [];
    int _pressed,
        _repeated;

    [Trial(
        "--draw-kills",
        "cuts the power while a player draws equipment over a bad line, and checks that each draw was paid "
            + "once and shown"
    )]
    public static int Run(int kills = 5, int seed = 1) => new DrawKills(kills, seed).Try();

    protected override object Figures =>
        new
        {
            pressed = _pressed,
            seen = _seen.Count,
            repeated = _repeated,
        };

    protected override void Prepare(Content content) =>
        content.Get<Economy>(Economy.ResourceName).newAccount["CrystalStone"] = Stones;

    protected override void Play(GameDriver driver)
    {
        BadLine.Lose(driver.Server, Chance, "gachaRoll");
        Device.CutAt(Chance.Next(1, 30));
        Device.AskOnAndOn(
            LongestLifeSeconds,
            () =>
            {
                _pressed++;
                return driver.Find<GachaManager>().RequestAllGacha(AtOnce);
            },
            See
        );
    }

    protected override void Compare(GameDriver driver)
    {
        // The result of the last draw may still wait to be shown.
        See(driver.Ask(_ => driver.Find<GachaManager>().RequestAllGacha(AtOnce)));
        driver.Run(1);
        List<int> owned =
        [
            .. driver.Ask(BackendClients.Equipment.GetStateAsync).items.Select(static piece => piece.itemId).Order(),
        ];
        List<int> shown = [.. _seen.SelectMany(static ten => ten.Split(' ')).Select(int.Parse).Order()];
        int paid = Stones - Device.Balance("CrystalStone");
        Wrong.Expect(paid == owned.Count, $"{owned.Count} pieces have cost {paid}");
        Wrong.Expect(owned.SequenceEqual(shown), $"he has {owned.Count} pieces and has seen {shown.Count}");
        Wrong.Expect(
            driver.Find<EquipmentManager>().Inventory.Count == owned.Count,
            $"{driver.Find<EquipmentManager>().Inventory.Count} pieces lie in his bag, and {owned.Count} on "
                + "the server"
        );
        Wrong.Expect(
            driver.Find<SaveLoadDataManager>().Server.crystalStones == Stones - paid,
            "his purse shows something else"
        );
    }

    void See(List<EquipmentItem>? pieces)
    {
        if (pieces is null)
            return;
        string ten = string.Join(' ', pieces.Select(static piece => piece.itemID));
        // The power failed right after he had seen it: the same draw is shown once more, and costs nothing.
        if (_seen.Count > 0 && _seen[^1] == ten)
            _repeated++;
        else
            _seen.Add(ten);
    }
}
