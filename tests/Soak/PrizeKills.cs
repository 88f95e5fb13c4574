/*
 * Plays several lives of one device against one server, all but the last over a troubled line with
 * a power cut set for a random moment. Each life reads the board and then draws again and again,
 * and See notes in order the places of the prizes whose answers reached a device that still had
 * power. That list outlives the single lives. The last life draws once more without trouble, and
 * Compare replays the list to work out what it should have cost and which places should be gone,
 * and holds this against the server, the shown board and the purse.
 */
using System.Text.Json;
using Engine;
using OutGame.Backend;
using Server;

/// <summary>
/// Somebody draws from a board of prizes over a bad line. The power goes at random moments, and now and then somebody
/// else seems to play. In the end each prize that he has paid for must have been shown to him, and his board must be
/// the server's.
/// </summary>
static class PrizeKills
{
    /// <summary>
    /// The stones are the opening balance, so what was paid is this number less what the server
    /// still holds.
    /// </summary>
    const int Stones = 100_000,
        LongestLifeSeconds = 30;

    [Trial(
        "--prize-kills",
        "cuts the power while somebody draws prizes over a bad line, and looks whether each was paid once"
    )]
    public static int Run(int kills = 5, int seed = 1)
    {
        // Rich also takes crystal stones out of the prizes. No prize can then refill the balance
        // that Compare subtracts from.
        Content content = PrizeOdds.Rich(Stones);
        // So that nobody wins the same prize twice in a row, and what is told twice can be known.
        foreach (PrizeBoard board in content.All<PrizeBoard>())
            board.chances[0] = 0;
        var (chance, wall, wrong) = (new Random(seed), new RestedClock(), new Findings());
        using var server = new OwnServer(wall, content);
        var device = new Device(chance, wall, server);
        (int pressed, int repeated) = (0, 0);
        // Places in the order in which they were shown, across all lives. The order matters, since
        // the price of a draw depends on how many came before it on the same board.
        List<int> seen = [];
        // The bound is inclusive: with 5 kills there are six lives, 0 to 5, and life 5 is the calm
        // one that compares.
        for (int life = 0; life <= kills; life++)
            device.Live("dim", life + 1, driver =>
            {
                device.Enter();
                ShopManager shop = driver.Find<ShopManager>();
                // Must come before the board is asked for, since the banner is taken from what the
                // shop has read.
                Read(driver, shop);
                string board = shop.GetActiveDimensionBanner()?.Id ?? "";
                if (life == kills)
                {
                    // If an earlier draw was paid and its answer lost, the sums below agree only
                    // when this draw brings that answer.
                    See(driver.Ask(_ => driver.Find<GachaManager>().DrawDimensionSummonAsync(board, false, true)));
                    driver.Run(2);
                    Compare(driver, shop, board);
                    return;
                }
                (
                    driver.Server.Troubled,
                    driver.Server.IsDouble,
                    driver.Server.DelaySeconds,
                    driver.Server.LostAnswers,
                    driver.Server.LostRequests
                ) = (
                    ["gameGachaDrawDimensionSummon"],
                    chance.Next(3) == 0,
                    chance.Next(3) * 0.3,
                    chance.Next(2),
                    chance.Next(6) == 0 ? 1 : 0
                );
                device.CutAt(chance.Next(1, 30));
                // Only steps spent waiting for an answer use up this budget; the short pauses
                // between draws don't.
                for (int steps = LongestLifeSeconds * Clock.StepsPerSecond; steps > 0 && device.HasPower; )
                {
                    pressed++;
                    Task<DimensionSummonDrawResultDto?> drawn = driver
                        .Find<GachaManager>()
                        .DrawDimensionSummonAsync(board, false, true);
                    while (!drawn.IsCompleted && device.HasPower && --steps > 0)
                        device.Step();
                    // An answer counts as seen only while there is power. Asking for success first
                    // keeps a failed draw from throwing when its result is read.
                    if (device.HasPower && drawn is { IsCompletedSuccessfully: true, Result: { } result })
                        See(result);
                    for (int rest = chance.Next(4); rest > 0 && device.HasPower; rest--)
                        device.Step();
                }
            });
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    kills,
                    cut = device.Cuts,
                    pressed,
                    seen = seen.Count,
                    repeated,
                    wrong = wrong.Count,
                }
            )
        );
        // A life can run out of steps before its cut, so half the kills, rounded down, are enough:
        // 2 of 5.
        return wrong.Count == 0 && device.Cuts >= kills / 2 ? 0 : 1;

        // Idempotent alone doesn't make a repeat: if the place differs from the last one seen, the
        // prize was paid for earlier but is shown only now, and so it is added. The comparison
        // with the last place works because the first draw of a board can't bring the middle,
        // which is what ended the board before.
        void See(DimensionSummonDrawResultDto? result)
        {
            if (result is not { Success: true, Items: [var prize, ..] })
                return;
            // The power went right after the picture: he sees it once more, and pays nothing for it.
            if (result.Idempotent && seen is [.., var last] && last == prize.PoolIndex)
                repeated++;
            else
                seen.Add(prize.PoolIndex);
        }

        void Compare(GameDriver driver, ShopManager shop, string board)
        {
            GachaDimensionSummonProgressResponse told = driver.Ask(static ct =>
                BackendClients.Gacha.GetDimensionSummonProgressAsync(forceRefresh: true, ct)
            );
            List<int> gone = told.entries.Find(entry => entry.bannerId == board)?.drawnIndices ?? [];
            int paid = Stones - device.Balance("CrystalStone");
            (int cost, List<int> drawn) = (0, []);
            // Replays the boards. The round is the number of places gone since the last middle, so
            // the cost must be added before the list changes. Places a, b, middle, c cost rounds
            // 0, 1, 2 and 0, and leave only c gone.
            foreach (int place in seen)
            {
                cost += shop.GetActiveDimensionBanner().GetCostForRound(drawn.Count);
                drawn = place == PrizeBoard.Middle ? [] : [.. drawn, place];
            }
            wrong.Expect(paid == cost, $"what he has seen costs {cost}, and he has paid {paid}");
            wrong.Expect(
                gone.SequenceEqual(drawn),
                $"he has seen {string.Join(' ', drawn)} go, and the server {string.Join(' ', gone)}"
            );
            // Sorted on both sides, because here only the places count and not their order.
            wrong.Expect(
                shop.Banners.DrawnFrom(board).Order().SequenceEqual(gone.Order()),
                "his board shows something else"
            );
            wrong.Expect(
                driver.Find<SaveLoadDataManager>().Server.crystalStones == Stones - paid,
                "his purse shows something else"
            );
        }
    }

    static void Read(GameDriver driver, ShopManager shop) =>
        driver.Ask(async _ =>
        {
            await shop.RefreshDimensionSummonConfigAsync(forceRefresh: true);
            await shop.RefreshDimensionSummonProgressAsync();
            return true;
        });
}
