using System.Diagnostics;
using OutGame.Backend;

/// <summary>
/// Starts the game with a clock that is wrong by up to a year, differently each time. Now and then it is right again:
/// then everything that the player had must be there, and nothing that he has already taken may be offered again.
/// </summary>
sealed class WrongClocks(int starts, int seed)
{
    const int DaysOff = 365,
        StartsUntilRight = 25;

    readonly Random _chance = new(seed);
    readonly WallClock _wall = new();
    readonly ForgetfulFiles _files = new();
    readonly Findings _wrong = new();
    OwnServer _server;

    [Trial(
        "--wrong-clocks",
        "starts the game with a clock that is wrong by up to a year, and checks that all is there once it is right"
    )]
    public static int Run(int starts = 10, int seed = 1) => new WrongClocks(starts, seed).Try();

    int Try()
    {
        using OwnServer server = _server = new(_wall);
        long begin = Stopwatch.GetTimestamp();
        string before = Play(TimeSpan.Zero, TakeAll);
        for (int start = 1; start <= starts; start++)
        {
            Play(TimeSpan.FromDays((_chance.NextDouble() * 2 - 1) * DaysOff));
            if (start % StartsUntilRight != 0 && start != starts)
                continue;
            string now = Play(TimeSpan.Zero);
            _wrong.Expect(now == before, $"after {start} starts:\n{now}\nin place of\n{before}");
        }
        return _wrong.Tell(
            new
            {
                starts,
                seed,
                seconds = Math.Round(Stopwatch.GetElapsedTime(begin).TotalSeconds),
            }
        );
    }

    /// <summary>Takes one thing of each kind that is given only once, or once a day.</summary>
    static void TakeAll(GameDriver driver)
    {
        // The server deletes accounts that have neither accepted the terms nor played a run within a month.
        driver.AgreeToTerms();
        driver.Ask(static ct =>
            BackendClients.Mail.ClaimMailAsync(new() { mailId = "welcome", idempotencyKey = "welcome" }, ct)
        );
        driver.Ask(static ct =>
            BackendClients.Mail.GrantSelfAsync(
                new() { reasonCode = "tutorial_clear_bundle", idempotencyKey = "letter" },
                ct
            )
        );
        driver.Ask(static ct =>
            BackendClients.Gacha.RollAsync(
                new()
                {
                    count = 1,
                    isFree = true,
                    idempotencyKey = "box",
                },
                ct
            )
        );
        driver.Ask(static ct =>
            BackendClients.Daily.ClaimRewardAsync(
                new() { seasonId = DailyAttendanceSeasonIds.Normal, idempotencyKey = "gift" },
                ct
            )
        );
    }

    /// <summary>Starts the game with a clock that is wrong by that much.</summary>
    /// <returns>What he has then.</returns>
    string Play(TimeSpan off, Action<GameDriver>? first = null)
    {
        _wall.Begin += off;
        using GameDriver driver = GameDriver.Start(
            "1.Game",
            seed: _chance.Next(),
            files: _files,
            server: new LastingServer(_server),
            wallClock: _wall
        );
        driver.SignIn();
        first?.Invoke(driver);
        driver.StepUntil(static () => Whereabouts.IsInCamp, 60);
        driver.Run(3);
        string told = Tell(driver);
        driver.FinishSaving();
        _wrong.TakeErrors(driver, $"{off.TotalDays:0} days off");
        _wall.Begin -= off;
        return told;
    }

    /// <summary>Lists what he has and may still take, both on the server and on this device.</summary>
    static string Tell(GameDriver driver)
    {
        MailListResponse letters = driver.Ask(static ct => BackendClients.Mail.ListMailboxAsync(ct));
        InventoryResponse bag = driver.Ask(static ct =>
            BackendClients.Inventory.GetInventoryAsync(forceRefresh: true, ct)
        );
        GachaFreeStatusResponse box = driver.Ask(static ct =>
            BackendClients.Gacha.GetFreeStatusAsync(forceRefresh: true, ct)
        );
        DailyOverviewResponse gifts = driver.Ask(static ct => BackendClients.Daily.GetOverviewAsync(ct));
        List<WalletBalanceEntry> purse = driver.Ask(BackendClients.Wallet.GetBalancesAsync).entries;
        return string.Join(
            '\n',
            [
                .. letters.entries.Select(static letter => $"{letter.mailId} {letter.status}").Order(),
                .. bag.timedChocolateBatches.Select(static batch => $"chocolates {batch.count}"),
                $"boxes left {box.opensRemainingToday}",
                .. gifts.seasons.Select(static season => $"gift {season.seasonId} {season.canClaimToday}"),
                .. purse.Select(static one => $"{one.currency} {one.amount}"),
                $"pickaxes {HiddenMineLocalState.GoldenPickaxe}",
            ]
        );
    }
}
