using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// Players take their gifts on sixty days each, over a line that loses, delays, doubles and refuses, and now and then the power goes. At
/// the end of each day one gift of each season must be paid, and the purse in sight must be the server's.
/// </summary>
static class GiftKills
{
    const int Days = 60, Gems = 300;
    const string Claim = "dailyClaimReward";

    [Trial("--gift-kills", "lets players take a gift a day over a bad line, cuts the power, and looks whether each is paid once and none is lost")]
    public static int Run(int kills = 250, int claims = 10_000, int seed = 1)
    {
        Content content = ServerContent.Read();
        var (chance, wall) = (new Random(seed), new RestedClock());
        using var server = new OwnServer(wall, content);
        int killed = 0, pressed = 0, players = 0, wrong = 0, paid = 0, paidTwice = 0;
        double killEach = (double)kills / Math.Max(1, claims) * 1.2;
        while (killed < kills || pressed < claims)
        {
            players++;
            var (files, books) = (new ForgetfulFiles(), new Books(server));
            GameDriver driver = Begin(files, books);
            try
            {
                for (int day = 0; day < Days && (killed < kills || pressed < claims); day++)
                {
                    books.Today.Clear();
                    if (killed < kills && chance.NextDouble() < killEach)
                    {
                        files.CallsLeft = chance.Next(1, 12);
                        try { Live(driver, isCalm: false); }
                        catch (IOException) { }
                        driver.Log.Errors.Clear();
                        // Without power its last save fails, and says so.
                        try { driver.Dispose(); }
                        catch (InvalidOperationException) when (files.CallsLeft <= 0) { }
                        files.Restart(chance);
                        killed++;
                        driver = Begin(files, books);
                    }
                    else if (chance.Next(3) > 0) Live(driver, isCalm: false);
                    // What was refused after all lies there again.
                    for (int tries = 0; tries == 0 || tries < 3 && books.Today.Count < driver.Ask(BackendClients.Daily.GetOverviewAsync).seasons.Count; tries++)
                    {
                        if (tries > 0) Step(driver, 11 * Clock.StepsPerSecond);
                        Live(driver, isCalm: true);
                    }
                    Check(driver, books, $"player {players}, day {day + 1}");
                    wall.Rest(TimeSpan.FromHours(24));
                }
            }
            finally
            {
                driver.Log.Errors.Clear();
                driver.Dispose();
            }
            paid += books.Paid;
            paidTwice += books.PaidTwice;
        }
        Console.WriteLine(JsonSerializer.Serialize(new { killed, pressed, players, paid, paidTwice, wrong }));
        return wrong + paidTwice == 0 ? 0 : 1;

        GameDriver Begin(ForgetfulFiles files, Books books)
        {
            GameDriver driver = GameDriver.Start("ground", seed: players, files: files, server: new LastingServer(books), wallClock: wall);
            driver.SignIn();
            driver.Find<SaveLoadDataManager>().InitializeFromLocal();
            Task begun = driver.Find<UserCurrencyManager>().InitializeCurrency();
            Until(driver, () => begun.IsCompleted);
            return driver;
        }

        // Takes what there is on both boards.
        void Live(GameDriver driver, bool isCalm)
        {
            foreach (DailyGiftPopup board in (DailyGiftPopup[])[Popups.Get<DailyGiftPopup>(), Popups.Get<DailyGiftDudiPopup>()])
            {
                Trouble(driver.Server, chance, isCalm);
                Task opened = board.Controller.OpenForReview();
                Until(driver, () => opened.IsCompleted);
                Step(driver, 10);
                if (!board.IsOpen) continue;
                bool isQuick = chance.Next(2) == 0;
                if (board.today.isPressable) pressed++;
                for (int taps = chance.Next(1, 3); taps > 0; taps--)
                    if (isQuick) board.Controller.OnSkipButtonClicked();
                    else board.Controller.OnSlotClicked(board.daySlots.TakeWhile(static day => day.IsClaimed()).Count());
                if (isCalm) Until(driver, () => DurableOutboundQueue.SnapshotForUid(Uid).Count == 0 && !board.IsInMotion);
                else Step(driver, chance.Next(1, 3 * Clock.StepsPerSecond));
                if (board.IsOpen) board.Close();
                Step(driver, 30);
                if (Popups.Get<RewardPopup>() is { IsOpen: true } reward) reward.Close();
                Step(driver, 30);
            }
            if (isCalm) Until(driver, static () => DurableOutboundQueue.SnapshotForUid(Uid).Count == 0);
        }

        void Check(GameDriver driver, Books books, string when)
        {
            UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
            Step(driver, 60);
            int there = (int)driver.Ask(BackendClients.Wallet.GetBalancesAsync).entries!.Single(static balance => balance.currency == "StarGem").amount; // It tells all.
            for (int steps = 0; steps < 600 && purse.StarGem != there; steps++) Step(driver, 1);
            int seasons = driver.Ask(BackendClients.Daily.GetOverviewAsync).seasons.Count;
            Expect(books.Today.Count == seasons, $"{when}: {books.Today.Count} gifts of {seasons}");
            Expect((there, purse.StarGem, RewardSettlement.GetDisplayStarGem()) == (Gems + books.Gems, there, there), $"{when}: {there} gems on the server, {purse.StarGem} on the device, {Gems + books.Gems} paid");
        }

        void Step(GameDriver driver, int steps)
        {
            for (; steps > 0; steps--)
            {
                driver.Step();
                wall.Rest(TimeSpan.FromSeconds(Clock.StepSeconds));
            }
        }

        void Until(GameDriver driver, Func<bool> happened)
        {
            for (int steps = 600 * Clock.StepsPerSecond; !happened(); steps--)
            {
                if (steps == 0) throw new TimeoutException($"player {players}: nothing more happens");
                Step(driver, 1);
            }
        }

        void Expect(bool isRight, string problem)
        {
            if (isRight) return;
            wrong++;
            if (wrong < 20) Console.Error.WriteLine(problem);
        }
    }

    static string Uid => AuthRuntimeContext.Instance.FirebaseUid ?? "";

    static void Trouble(SteppedLine line, Random chance, bool isCalm)
    {
        (line.IsDouble, line.DelaySeconds, line.LostAnswers, line.LostRequests, line.IsCut, line.IsRefusing) = (false, 0, 0, 0, false, false);
        if (isCalm) return;
        line.Troubled = [Claim];
        (line.IsDouble, line.DelaySeconds) = (chance.Next(3) == 0, chance.Next(4) * 0.8);
        if (chance.Next(4) == 0) line.LostAnswers = 1;
        if (chance.Next(8) == 0) line.LostRequests = 1;
        line.IsRefusing = chance.Next(8) == 0;
    }

    /// <summary>Writes down what the server pays, whoever hears of it.</summary>
    sealed class Books(HttpMessageHandler server) : DelegatingHandler(server)
    {
        static readonly WireJson _json = new();

        readonly Lock _lock = new();

        public HashSet<string> Today { get; } = [];
        public int Gems { get; private set; }
        public int Paid { get; private set; }
        public int PaidTwice { get; private set; }

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct)
        {
            HttpResponseMessage answer = await base.SendAsync(request, ct);
            if (request.RequestUri!.Segments[^1] != Claim) return answer; // Each request has an address.
            await answer.Content.LoadIntoBufferAsync(ct);
            if (_json.Read<BackendEnvelope<DailyClaimResponse>>(await answer.Content.ReadAsStringAsync(ct)) is not { data: { ok: true, idempotent: false } granted }) return answer;
            lock (_lock)
            {
                Paid++;
                if (!Today.Add(granted.seasonId)) PaidTwice++;
                Gems += granted.rewards.Where(static reward => reward.itemId == "StarGem").Sum(static reward => reward.count);
            }
            return answer;
        }
    }
}
