using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// Somebody does quests and takes their rewards on a line that loses, delays, doubles and refuses; the power goes at random moments, and
/// days end. Each quest and each chest must be paid once, and both sides must count the same.
/// </summary>
static class QuestKills
{
    const int LongestLife = 20, Gems = 300, OfChest = 130;
    const string Refused = "questClaimReward questClaimAll questClaimMilestone questGetDailyStatus questReportProgress";

    [Trial("--quest-kills", "cuts the power while somebody does quests and takes their rewards over a bad line and many midnights, and looks whether each is paid once")]
    public static int Run(int kills = 250, int claims = 10_000, int seed = 1)
    {
        Content content = ServerContent.Read();
        var (chance, wall, files) = (new Random(seed), new RestedClock(), new ForgetfulFiles());
        using var server = new OwnServer(wall, content);
        var books = new Books(server);
        int pressed = 0, wrong = 0;
        for (int life = 0; life <= kills || pressed < claims; life++)
        {
            bool isLast = life >= kills && pressed >= claims - 1;
            GameDriver driver = GameDriver.Start("ground", seed: life + 1, files: files, server: new LastingServer(books), wallClock: wall);
            try
            {
                driver.SignIn();
                driver.Find<SaveLoadDataManager>().InitializeFromLocal();
                driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
                DailyQuestManager quests = driver.Find<DailyQuestManager>();
                UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
                Task begun = purse.InitializeCurrency();
                Until(() => begun.IsCompleted && quests.IsInitialized);
                if (life % 5 == 0)
                {
                    // Now and then all is calm, and then both must agree.
                    Until(static () => DurableOutboundQueue.SnapshotForUid(Uid).Count == 0);
                    for (int steps = 0; steps < 600; steps++) Step();
                    Compare(driver, quests, purse);
                }
                Popups.Open<DailyQuestPopupUI>();
                for (int steps = 0; steps < 120; steps++) Step();
                DailyQuestUIController popup = Popups.Get<DailyQuestPopupUI>().Object.Get<DailyQuestUIController>()!; // So its file says.
                files.CallsLeft = chance.Next(1, 200);
                for (int steps = chance.Next(1, LongestLife * Clock.StepsPerSecond); steps > 0 && files.CallsLeft > 0; steps--)
                {
                    if (steps % 30 == 0) Trouble(driver.Server, chance);
                    if (chance.Next(20) == 0) quests.ReportProgress((DailyQuestType)chance.Next(10), chance.Next(1, 30));
                    if (chance.Next(25) == 0 && Popups.Get<RewardPopup>() is { IsOpen: true } gifts) gifts.Close();
                    if (chance.Next(10) == 0) Press(quests, popup);
                    Step();
                    if (chance.Next(2000) == 0) wall.Rest(TimeSpan.FromHours(chance.Next(1, 30)));
                }
                if (chance.Next(3) == 0) wall.Rest(TimeSpan.FromHours(chance.Next(12, 30)));
            }
            catch (IOException) { }
            finally
            {
                driver.Log.Errors.Clear();
                // Without power its last save fails, and says so.
                try { driver.Dispose(); }
                catch (InvalidOperationException) when (files.CallsLeft <= 0) { }
                files.Restart(chance);
            }
            if (isLast) break;

            void Step()
            {
                driver.Step();
                wall.Rest(TimeSpan.FromSeconds(Clock.StepSeconds));
            }

            void Until(Func<bool> happened)
            {
                for (int steps = 600 * Clock.StepsPerSecond; !happened(); steps--)
                {
                    if (steps == 0) throw new TimeoutException($"life {life}: nothing more happens");
                    Step();
                }
            }
        }
        Console.WriteLine(JsonSerializer.Serialize(new { kills, pressed, days = books.Days, paid = books.Paid, paidTwice = books.PaidTwice, wrong }));
        return wrong + books.PaidTwice == 0 ? 0 : 1;

        void Press(DailyQuestManager quests, DailyQuestUIController popup)
        {
            int before = quests.ClaimedSelectedQuestCount;
            bool hadChest = quests.MilestoneClaimed;
            int kind = chance.Next(4);
            if (kind == 0) popup.OnClaimAllClicked();
            else if (kind == 1) popup.OnMilestoneRewardClicked();
            else if (quests.GetClaimableQuests() is { Count: > 0 } done) popup.OnQuestClaimRequested(done[chance.Next(done.Count)]).Watch("a reward");
            pressed += Math.Max(0, quests.ClaimedSelectedQuestCount - before) + (quests.MilestoneClaimed && !hadChest ? 1 : 0);
        }

        void Compare(GameDriver driver, DailyQuestManager quests, UserCurrencyManager purse)
        {
            driver.Ask(_ => purse.SyncBalancesAsync(silent: true));
            int there = (int)driver.Ask(BackendClients.Wallet.GetBalancesAsync).entries!.Single(static balance => balance.currency == "StarGem").amount; // It tells all.
            Expect(there == Gems + books.Gems, $"{there} gems on the server, and all that it has paid comes to {Gems + books.Gems}");
            Expect((purse.StarGem, RewardSettlement.GetDisplayStarGem()) == (there, there), $"{purse.StarGem} gems on the device, {RewardSettlement.GetDisplayStarGem()} seen, and {there} on the server");
            QuestDailyStatusResponse today = driver.Ask(BackendClients.Quest.GetDailyStatusAsync);
            if (today.currentDate != quests.CurrentDailyId) return;
            string[] claimed = [.. today.questEntries.Where(static quest => quest.claimed).Select(static quest => quest.questId).Order()];
            Expect(claimed.SequenceEqual(quests.ClaimedQuests.Order()) && today.milestoneClaimed == quests.MilestoneClaimed,
                $"{today.currentDate}: {string.Join(' ', quests.ClaimedQuests)} {quests.MilestoneClaimed} on the device, {string.Join(' ', claimed)} {today.milestoneClaimed} on the server");
        }

        void Expect(bool isRight, string problem)
        {
            if (isRight) return;
            wrong++;
            if (wrong < 20) Console.Error.WriteLine(problem);
        }
    }

    static string Uid => AuthRuntimeContext.Instance.FirebaseUid ?? "";

    static void Trouble(SteppedLine line, Random chance)
    {
        (line.IsDouble, line.DelaySeconds, line.LostAnswers, line.LostRequests) = (chance.Next(3) == 0, chance.Next(3) * 0.3, 0, 0);
        if (chance.Next(6) == 0) line.LostAnswers = 1;
        if (chance.Next(12) == 0) line.LostRequests = 1;
        line.IsCut = chance.Next(8) == 0;
        line.IsRefusing = chance.Next(10) == 0;
        line.Troubled = line.IsRefusing ? Refused.Split(' ') : null;
    }

    /// <summary>Writes down what the server pays, whoever hears of it.</summary>
    sealed class Books(HttpMessageHandler server) : DelegatingHandler(server)
    {
        static readonly WireJson _json = new();

        readonly Lock _lock = new();
        readonly HashSet<string> _paid = [];

        public int Gems { get; private set; }
        public int PaidTwice { get; private set; }
        public int Paid => _paid.Count;
        public int Days => _paid.Select(static paid => paid.Split(' ')[0]).Distinct().Count();

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct)
        {
            string function = request.RequestUri!.Segments[^1]; // Each request has an address.
            string asked = function.StartsWith("questClaim", StringComparison.Ordinal) ? await request.Content!.ReadAsStringAsync(ct) : ""; // So has a claim its wish.
            HttpResponseMessage answer = await base.SendAsync(request, ct);
            if (asked.Length == 0) return answer;
            await answer.Content.LoadIntoBufferAsync(ct);
            if (_json.Read<BackendEnvelope<QuestClaimAllResponse>>(await answer.Content.ReadAsStringAsync(ct)) is not { data: { ok: true, idempotent: false } granted }) return answer;
            string day = _json.Read<QuestClaimRewardRequest>(asked) is { } wish ? wish.idempotencyKey.Split(':')[2] : "";
            lock (_lock)
            {
                int gems = granted.rewards.Where(static reward => reward.itemId == "StarGem").Sum(static reward => reward.count);
                Gems += gems;
                List<string> paid = function == "questClaimReward" ? [_json.Read<QuestClaimRewardRequest>(asked)!.questId] : [.. granted.claimedQuests]; // As above.
                // No quests alone bring so much.
                if (gems >= OfChest) paid.Add("chest");
                PaidTwice += paid.Count(one => !_paid.Add($"{day} {one}"));
            }
            return answer;
        }
    }
}
