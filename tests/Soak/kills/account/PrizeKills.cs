using OutGame.Backend;

/// <summary>
/// A player draws from a board of prizes over a bad line, and the power fails at random moments. In the end he must
/// have seen each prize that he has paid for, and his board must match the server's.
/// </summary>
sealed class PrizeKills(int kills, int seed) : PowerCuts(kills, seed)
{
    const int Stones = 100_000,
        LongestLifeSeconds = 30;

    readonly List<int> _seen = [];
    int _repeated,
        _pressed;

    [Trial(
        "--prize-kills",
        "cuts the power while a player draws prizes over a bad line, and checks that each was paid once"
    )]
    public static int Run(int kills = 5, int seed = 1) => new PrizeKills(kills, seed).Try();

    protected override object Figures =>
        new
        {
            pressed = _pressed,
            seen = _seen.Count,
            repeated = _repeated,
        };

    protected override void Prepare(Content content)
    {
        PrizeOdds.Enrich(content, Stones);
        // The middle can't be won in the first draw here. So nobody wins the same prize twice in a row, and a repeated
        // answer can be recognised.
        foreach (PrizeBoard board in content.All<PrizeBoard>())
            board.chances[0] = 0;
    }

    protected override void Begin(GameDriver driver)
    {
        base.Begin(driver);
        ShopManager shop = driver.Find<ShopManager>();
        driver.Ask(async _ =>
        {
            await shop.RefreshDimensionSummonConfigAsync(forceRefresh: true);
            await shop.RefreshDimensionSummonProgressAsync();
        });
    }

    protected override void Play(GameDriver driver)
    {
        BadLine.Lose(driver.Server, Chance, "gameGachaDrawDimensionSummon");
        Device.CutAt(Chance.Next(1, 30));
        Device.AskOnAndOn(
            LongestLifeSeconds,
            () =>
            {
                _pressed++;
                return Draw(driver);
            },
            See
        );
    }

    protected override void Compare(GameDriver driver)
    {
        // The result of the last draw may still wait to be shown.
        See(driver.Ask(_ => Draw(driver)));
        driver.Run(2);
        ShopManager shop = driver.Find<ShopManager>();
        string board = Board(driver);
        GachaDimensionSummonProgressResponse told = driver.Ask(static ct =>
            BackendClients.Gacha.GetDimensionSummonProgressAsync(forceRefresh: true, ct)
        );
        List<int> gone = told.entries.Find(entry => entry.bannerId == board)?.drawnIndices ?? [];
        int paid = Stones - Device.Balance("CrystalStone");
        int cost = 0;
        List<int> drawn = [];
        foreach (int place in _seen)
        {
            cost += shop.GetActiveDimensionBanner().GetCostForRound(drawn.Count);
            drawn = place == PrizeBoard.Middle ? [] : [.. drawn, place];
        }
        Wrong.Expect(paid == cost, $"what he has seen costs {cost}, and he has paid {paid}");
        Wrong.Expect(
            gone.SequenceEqual(drawn),
            $"he has seen {string.Join(' ', drawn)} go, and the server {string.Join(' ', gone)}"
        );
        string shown = string.Join(' ', shop.Boards.DrawnFrom(board).Order()),
            there = string.Join(' ', gone.Order());
        Wrong.Expect(shown == there, $"his board shows {shown} as gone, and the server {there}");
        int left = driver.Find<SaveLoadDataManager>().Server.crystalStones;
        Wrong.Expect(left == Stones - paid, $"his purse shows {left} stones in place of {Stones - paid}");
    }

    static string Board(GameDriver driver) => driver.Find<ShopManager>().GetActiveDimensionBanner()?.Id ?? "";

    static Task<DimensionSummonDrawResultDto?> Draw(GameDriver driver) =>
        driver
            .Find<GachaManager>()
            .DrawDimensionSummonAsync(Board(driver), skipProgressUpdate: false, suppressLoadingSpinner: true);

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
}
