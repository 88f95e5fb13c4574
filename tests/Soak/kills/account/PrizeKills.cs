using Engine;
using OutGame.Backend;

/// <summary>
/// A player draws from a board of prizes over a bad line, and the power fails at random moments. In the end he must
/// have seen each prize that he has paid for, and his board must match the server's.
/// </summary>
sealed class PrizeKills(int kills, int seed)
{
    const int Stones = 100_000,
        LongestLifeSeconds = 30;

    readonly Findings _wrong = new();
    readonly List<int> _seen = [];
    readonly Random _chance = new(seed);
    Device _device;
    int _repeated,
        _pressed;

    [Trial(
        "--prize-kills",
        "cuts the power while a player draws prizes over a bad line, and checks that each was paid once"
    )]
    public static int Run(int kills = 5, int seed = 1) => new PrizeKills(kills, seed).Try();

    int Try()
    {
        Content content = PrizeOdds.Rich(Stones);
        // The middle can't be won in the first draw here. So nobody wins the same prize twice in a row, and a repeated
        // answer can be recognised.
        foreach (PrizeBoard board in content.All<PrizeBoard>())
            board.chances[0] = 0;
        var wall = new WallClock();
        using var server = new OwnServer(wall, content);
        _device = new Device(_chance, wall, server);
        for (int life = 0; life <= kills; life++)
            _device.Live("dim", life + 1, driver => Live(driver, life));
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

    void Live(GameDriver driver, int life)
    {
        _device.Enter();
        ShopManager shop = driver.Find<ShopManager>();
        Read(driver, shop);
        string board = shop.GetActiveDimensionBanner()?.Id ?? "";
        if (life == kills)
        {
            See(
                driver.Ask(_ =>
                    driver
                        .Find<GachaManager>()
                        .DrawDimensionSummonAsync(board, skipProgressUpdate: false, suppressLoadingSpinner: true)
                )
            );
            driver.Run(2);
            Compare(driver, shop, board);
            return;
        }
        BadLine.Lose(driver.Server, _chance, "gameGachaDrawDimensionSummon");
        _device.CutAt(_chance.Next(1, 30));
        double end = driver.Game.Clock.RealTime + LongestLifeSeconds;
        while (_device.HasPower && driver.Game.Clock.RealTime < end)
        {
            _pressed++;
            Task<DimensionSummonDrawResultDto?> drawn = driver
                .Find<GachaManager>()
                .DrawDimensionSummonAsync(board, skipProgressUpdate: false, suppressLoadingSpinner: true);
            while (!drawn.IsCompleted && _device.HasPower && driver.Game.Clock.RealTime < end)
                _device.Step();
            if (_device.HasPower && drawn is { IsCompletedSuccessfully: true, Result: { } result })
                See(result);
            for (int rest = _chance.Next(4); rest > 0 && _device.HasPower; rest--)
                _device.Step();
        }
    }

    void See(DimensionSummonDrawResultDto? result)
    {
        if (result is not { Success: true, Items: [var prize, ..] })
            return;
        // The power failed right after he had seen it: the same prize is shown once more, and costs nothing.
        if (result.Idempotent && _seen is [.., var last] && last == prize.PoolIndex)
            _repeated++;
        else
            _seen.Add(prize.PoolIndex);
    }

    void Compare(GameDriver driver, ShopManager shop, string board)
    {
        GachaDimensionSummonProgressResponse told = driver.Ask(static ct =>
            BackendClients.Gacha.GetDimensionSummonProgressAsync(forceRefresh: true, ct)
        );
        List<int> gone = told.entries.Find(entry => entry.bannerId == board)?.drawnIndices ?? [];
        int paid = Stones - _device.Balance("CrystalStone");
        int cost = 0;
        List<int> drawn = [];
        foreach (int place in _seen)
        {
            cost += shop.GetActiveDimensionBanner().GetCostForRound(drawn.Count);
            drawn = place == PrizeBoard.Middle ? [] : [.. drawn, place];
        }
        _wrong.Expect(paid == cost, $"what he has seen costs {cost}, and he has paid {paid}");
        _wrong.Expect(
            gone.SequenceEqual(drawn),
            $"he has seen {string.Join(' ', drawn)} go, and the server {string.Join(' ', gone)}"
        );
        string shown = string.Join(' ', shop.Banners.DrawnFrom(board).Order()),
            there = string.Join(' ', gone.Order());
        _wrong.Expect(shown == there, $"his board shows {shown} as gone, and the server {there}");
        int left = driver.Find<SaveLoadDataManager>().Server.crystalStones;
        _wrong.Expect(left == Stones - paid, $"his purse shows {left} stones in place of {Stones - paid}");
    }

    static void Read(GameDriver driver, ShopManager shop) =>
        driver.Ask(async _ =>
        {
            await shop.RefreshDimensionSummonConfigAsync(forceRefresh: true);
            await shop.RefreshDimensionSummonProgressAsync();
        });
}
