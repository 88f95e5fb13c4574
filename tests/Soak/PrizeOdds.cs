using Server;

/// <summary>Measures what a board of prizes costs until its hero is drawn.</summary>
static class PrizeOdds
{
    /// <summary>More than any board costs.</summary>
    const int StonesEach = 100;

    /// <summary>How far the average may be off, in stones.</summary>
    const double Allowed = 0.3;

    [Trial(
        "--prize-odds",
        "draws whole boards of prizes on the server until their hero comes, and reports what they cost"
    )]
    public static async Task<int> Run(int boards = 10_000)
    {
        Content content = Rich(StonesEach * boards);
        await using GameServer server = await GameServer.Start(new() { Content = content, IsForDevelopers = true });
        using var http = new HttpClient { BaseAddress = server.Address };
        TestPlayer player = await TestPlayer.SignIn(http);
        string id = (
            await player.Ask<GachaDimensionSummonConfigResponse>(
                "gachaGetDimensionSummonConfig",
                new GachaDimensionSummonConfigRequest()
            )
        )
            .banners[0]
            .id;
        PrizeBoard rules = content
            .All<PrizeBoard>()
            .Single(one => id.StartsWith($"{one.Name}_", StringComparison.Ordinal));
        long left = (long)StonesEach * boards;
        int draws = 0;
        long dearest = 0;
        for (int board = 0; board < boards; board++)
        {
            GachaDimensionSummonDrawResponse drawn;
            long before = left;
            do
            {
                drawn = await player.Ask<GachaDimensionSummonDrawResponse>(
                    "gameGachaDrawDimensionSummon",
                    new GachaDimensionSummonDrawRequest { bannerId = id, idempotencyKey = $"{++draws}" }
                );
                left = drawn.remainingCurrency;
            } while (drawn.totalDrawn > 0);
            dearest = Math.Max(dearest, before - left);
        }
        double average = ((double)StonesEach * boards - left) / boards,
            expected = Expected(rules);
        Trials.Tell(
            new
            {
                boards,
                draws,
                averageStones = Math.Round(average, 2),
                expected = Math.Round(expected, 2),
                dearest,
            }
        );
        return Math.Abs(average - expected) <= Allowed && dearest <= rules.prices.Sum() ? 0 : 1;
    }

    /// <summary>The expected cost of a board: each price, times the chance that the player gets that far.</summary>
    static double Expected(PrizeBoard rules)
    {
        double cost = 0,
            reached = 1;
        foreach ((int price, double chance) in rules.prices.Zip(rules.chances))
        {
            cost += reached * price;
            reached *= 1 - chance;
        }
        return cost;
    }

    /// <summary>
    /// Content in which new accounts have that many crystal stones, and pay boards with them: an account can only start
    /// with currencies of the purse.
    /// </summary>
    public static Content Rich(int stones)
    {
        Content content = ServerContent.Read();
        foreach (PrizeBoard board in content.All<PrizeBoard>())
        {
            board.paidWith = ItemIDType.CrystalStone;
            foreach (Prize prize in board.prizes.Where(static prize => prize.item == ItemIDType.CrystalStone))
                prize.item = ItemIDType.StarSeed;
        }
        content.Get<Economy>(Economy.ResourceName).newAccount["CrystalStone"] = stones;
        return content;
    }
}
