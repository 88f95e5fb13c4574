using Server;

/// <summary>Measures what a board of prizes costs until its hero is drawn.</summary>
static class PrizeOdds
{
    /// <summary>More than any board costs.</summary>
    const int StonesEach = 100;

    /// <summary>How many standard deviations the average may be off. Chance alone never gets so far.</summary>
    const int Allowed = 5;

    [Trial(
        "--prize-odds",
        "draws whole boards of prizes on the server until their hero comes, and reports what they cost"
    )]
    public static async Task<int> Run(int boards = 10_000)
    {
        Content content = ServerContent.Read();
        Enrich(content, StonesEach * boards);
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
        double average = ((double)StonesEach * boards - left) / boards;
        (double expected, double deviation) = Expected(rules);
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
        return Math.Abs(average - expected) <= Allowed * deviation / Math.Sqrt(boards) && dearest <= rules.prices.Sum()
            ? 0
            : 1;
    }

    /// <summary>What a board costs on average, and the standard deviation of a single one from that.</summary>
    static (double Cost, double Deviation) Expected(PrizeBoard rules)
    {
        double cost = 0,
            square = 0,
            reached = 1;
        int paid = 0;
        foreach ((int price, double chance) in rules.prices.Zip(rules.chances))
        {
            paid += price;
            cost += reached * chance * paid;
            square += reached * chance * paid * paid;
            reached *= 1 - chance;
        }
        return (cost, Math.Sqrt(square - cost * cost));
    }

    /// <summary>
    /// Gives new accounts that many crystal stones, and lets them pay boards with these: an account can only start with
    /// currencies of the purse.
    /// </summary>
    public static void Enrich(Content content, int stones)
    {
        foreach (PrizeBoard board in content.All<PrizeBoard>())
        {
            board.paidWith = ItemIDType.CrystalStone;
            foreach (Prize prize in board.prizes.Where(static prize => prize.item == ItemIDType.CrystalStone))
                prize.item = ItemIDType.StarSeed;
        }
        content.Get<Economy>(Economy.ResourceName).newAccount["CrystalStone"] = stones;
    }
}
