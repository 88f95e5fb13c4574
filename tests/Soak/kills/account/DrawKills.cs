using Engine;
using OutGame.Backend;
using Server;

/// <summary>
/// A player draws ten pieces of equipment again and again over a bad line, and the power fails at random moments
/// between his press and the result. In the end he must have seen everything that he paid for, and paid for everything
/// that he has.
/// </summary>
sealed class DrawKills(int kills, int seed)
{
    const int Stones = 1_000_000,
        AtOnce = 10,
        LongestLifeSeconds = 30;

    readonly Findings _wrong = new();
    readonly List<string> _seen = [];
    readonly Random _chance = new(seed);
    Device _device;
    int _pressed,
        _repeated;

    [Trial(
        "--draw-kills",
        "cuts the power while a player draws equipment over a bad line, and checks that each draw was paid "
            + "once and shown"
    )]
    public static int Run(int kills = 5, int seed = 1) => new DrawKills(kills, seed).Try();

    int Try()
    {
        Content content = ServerContent.Read();
        content.Get<Economy>(Economy.ResourceName).newAccount["CrystalStone"] = Stones;
        var wall = new WallClock();
        using var server = new OwnServer(wall, content);
        _device = new Device(_chance, wall, server);
        for (int life = 0; life <= kills; life++)
            _device.Live("dim", life + 1, driver => Live(driver, isLast: life == kills));
        _device.ExpectCuts(kills, _wrong);
        return _wrong.Tell(
            new
            {
                kills,
                cut = _device.Cuts,
                pressed = _pressed,
                seen = _seen.Count,
                repeated = _repeated,
            }
        );
    }

    void Live(GameDriver driver, bool isLast)
    {
        _device.Enter();
        GachaManager draws = driver.Find<GachaManager>();
        if (isLast)
        {
            // The result of the last draw may still wait to be shown.
            See(driver.Ask(_ => draws.RequestAllGacha(AtOnce)));
            driver.Run(1);
            Compare(driver);
            return;
        }
        BadLine.Lose(driver.Server, _chance, "gachaRoll");
        _device.CutAt(_chance.Next(1, 30));
        double end = driver.Game.Clock.RealTime + LongestLifeSeconds;
        while (_device.HasPower && driver.Game.Clock.RealTime < end)
        {
            _pressed++;
            Task<List<EquipmentItem>?> drawn = draws.RequestAllGacha(AtOnce);
            while (!drawn.IsCompleted && _device.HasPower && driver.Game.Clock.RealTime < end)
                _device.Step();
            // He has seen the result, unless the power failed in that step.
            if (_device.HasPower && drawn is { IsCompletedSuccessfully: true, Result: { } pieces })
                See(pieces);
            for (int rest = _chance.Next(4); rest > 0 && _device.HasPower; rest--)
                _device.Step();
        }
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

    void Compare(GameDriver driver)
    {
        List<int> owned =
        [
            .. driver.Ask(BackendClients.Equipment.GetStateAsync).items.Select(static piece => piece.itemId).Order(),
        ];
        List<int> shown = [.. _seen.SelectMany(static ten => ten.Split(' ')).Select(int.Parse).Order()];
        int paid = Stones - _device.Balance("CrystalStone");
        _wrong.Expect(paid == owned.Count, $"{owned.Count} pieces have cost {paid}");
        _wrong.Expect(owned.SequenceEqual(shown), $"he has {owned.Count} pieces and has seen {shown.Count}");
        _wrong.Expect(
            driver.Find<EquipmentManager>().Inventory.Count == owned.Count,
            $"{driver.Find<EquipmentManager>().Inventory.Count} pieces lie in his bag, and {owned.Count} on "
                + "the server"
        );
        _wrong.Expect(
            driver.Find<SaveLoadDataManager>().Server.crystalStones == Stones - paid,
            "his purse shows something else"
        );
    }
}
