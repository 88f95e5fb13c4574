/*
 * Lets one device live many lives against one server, with Books in between to write down each
 * payment, even when its answer is lost further on. In a life, progress, claims, trouble on the
 * line and jumps of the wall clock come at random until the power or the steps run out. Every
 * fifth life starts with a calm spell in which Compare holds server, device and books against each
 * other. The trial ends after enough lives and claims, and fails if anything differed or was paid
 * twice.
 */
using System.Text.Json;
using Engine;
using OutGame.Backend;
using Server;

/// <summary>
/// Somebody does quests and takes their rewards on a line that loses, delays, doubles and refuses; the power goes at
/// random moments, and days end. Each quest and each chest must be paid once, and both sides must count the same.
/// </summary>
static class QuestKills
{
    /// <summary>
    /// The life is in seconds. The gems are what the account has before any reward, and the last
    /// number is the least that a claim with the chest in it brings.
    /// </summary>
    const int LongestLife = 20,
        Gems = 300,
        OfChest = 130;

    static readonly string[] _refused =
    [
        "questClaimReward",
        "questClaimAll",
        "questClaimMilestone",
        "questGetDailyStatus",
        "questReportProgress",
    ];

    [Trial(
        "--quest-kills",
        "cuts the power while somebody does quests and takes their rewards over a bad line and many midnights, and "
            + "looks whether each is paid once"
    )]
    public static int Run(int kills = 5, int claims = 200, int seed = 1)
    {
        Content content = ServerContent.Read();
        // The server and the device share this clock, so one rest brings midnight to both.
        var (chance, wall, wrong) = (new Random(seed), new RestedClock(), new Findings());
        using var server = new OwnServer(wall, content);
        var books = new Books(server);
        var device = new Device(chance, wall, books);
        int pressed = 0;
        // Goes on past the kills while claims are missing, as a life may bring none.
        for (int life = 0; life <= kills || pressed < claims; life++)
        {
            // Settled before the life begins: with 5 kills and 200 claims, a life from number 5 on
            // that starts with 199 or more is the last, even if it adds none.
            bool isLast = life >= kills && pressed >= claims - 1;
            device.Live("ground", life + 1, driver =>
            {
                device.Enter();
                driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
                DailyQuestManager quests = driver.Find<DailyQuestManager>();
                UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
                Task begun = purse.InitializeCurrency();
                // Both must be ready, or the comparison and the popup would work with quests or
                // balances not yet read.
                device.Until(() => begun.IsCompleted && quests.IsInitialized);
                if (life % 5 == 0)
                {
                    // Now and then all is calm, and then both must agree.
                    device.Until(static () => Device.HasToldAll);
                    // Comes after all has been told, and before this life sets its cut and its
                    // trouble; otherwise a claim still under way would look like a difference.
                    device.Step(600);
                    Compare(driver, quests, purse);
                }
                Popups.Open<DailyQuestPopupUI>();
                device.Step(120);
                DailyQuestUIController popup = Popups.Get<DailyQuestPopupUI>().Object.Get<DailyQuestUIController>();
                device.CutAt(chance.Next(1, 200));
                for (
                    int steps = chance.Next(1, LongestLife * Clock.StepsPerSecond);
                    steps > 0 && device.HasPower;
                    steps--
                )
                {
                    // The trouble is drawn anew every 30 steps, so a single life meets good and
                    // bad stretches.
                    if (steps % 30 == 0)
                        BadLine.Trouble(driver.Server, chance, lost: 6, cut: 8, _refused);
                    if (chance.Next(20) == 0)
                        quests.ReportProgress((DailyQuestType)chance.Next(10), chance.Next(1, 30));
                    if (chance.Next(25) == 0 && Popups.Get<RewardPopup>() is { IsOpen: true } gifts)
                        gifts.Close();
                    if (chance.Next(10) == 0)
                        Press(quests, popup);
                    device.Step();
                    // A rest of 1 to 29 hours can end the day while the popup is open and claims
                    // are under way.
                    if (chance.Next(2000) == 0)
                        wall.Rest(TimeSpan.FromHours(chance.Next(1, 30)));
                }
                if (chance.Next(3) == 0)
                    wall.Rest(TimeSpan.FromHours(chance.Next(12, 30)));
            });
            if (isLast)
                break;
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    kills,
                    pressed,
                    days = books.Days,
                    paid = books.Paid,
                    paidTwice = books.PaidTwice,
                    wrong = wrong.Count,
                }
            )
        );
        return wrong.Count + books.PaidTwice == 0 ? 0 : 1;

        // Counts neither taps nor payments, but what the device shows as claimed right after the
        // press. Claimed quests going from 2 to 5, with the chest newly taken, add 4. A count that
        // falls adds nothing instead of taking away. Two of the four kinds ask for a single quest,
        // and do nothing if none is ready.
        void Press(DailyQuestManager quests, DailyQuestUIController popup)
        {
            int before = quests.ClaimedSelectedQuestCount;
            bool hadChest = quests.MilestoneClaimed;
            int kind = chance.Next(4);
            if (kind == 0)
                popup.OnClaimAllClicked();
            else if (kind == 1)
                popup.OnMilestoneRewardClicked();
            else if (quests.GetClaimableQuests() is { Count: > 0 } done)
                popup.OnQuestClaimRequested(done[chance.Next(done.Count)]).Watch("a reward");
            pressed +=
                Math.Max(0, quests.ClaimedSelectedQuestCount - before) + (quests.MilestoneClaimed && !hadChest ? 1 : 0);
        }

        void Compare(GameDriver driver, DailyQuestManager quests, UserCurrencyManager purse)
        {
            // Brings the purse up to date first, so that a balance merely not fetched yet isn't
            // reported as wrong.
            driver.Ask(_ => purse.SyncBalancesAsync(silent: true));
            int there = device.Balance("StarGem");
            wrong.Expect(
                there == Gems + books.Gems,
                $"{there} gems on the server, and all that it has paid comes to {Gems + books.Gems}"
            );
            wrong.Expect(
                (purse.StarGem, RewardSettlement.GetDisplayStarGem()) == (there, there),
                $"{purse.StarGem} gems on the device, {RewardSettlement.GetDisplayStarGem()} seen, and {there} on "
                    + $"the server"
            );
            QuestDailyStatusResponse today = driver.Ask(BackendClients.Quest.GetDailyStatusAsync);
            // On different days the two lists belong to different quests and can't be compared;
            // the gems, which run on over the days, have been checked by then.
            if (today.currentDate != quests.CurrentDailyId)
                return;
            string[] claimed =
            [
                .. today
                    .questEntries.Where(static quest => quest.claimed)
                    .Select(static quest => quest.questId)
                    .Order(),
            ];
            wrong.Expect(
                claimed.SequenceEqual(quests.ClaimedQuests.Order())
                    && today.milestoneClaimed == quests.MilestoneClaimed,
                $"{today.currentDate}: {string.Join(' ', quests.ClaimedQuests)} {quests.MilestoneClaimed} on the "
                    + $"device, {string.Join(' ', claimed)} {today.milestoneClaimed} on the server"
            );
        }
    }

    /// <summary>Writes down what the server pays, whoever hears of it.</summary>
    sealed class Books(HttpMessageHandler server) : DelegatingHandler(server)
    {
        static readonly WireJson _json = new();

        /// <summary>
        /// Answers may come back at the same time, and a payment must be looked up and entered in
        /// one go.
        /// </summary>
        readonly Lock _lock = new();
        /// <summary>
        /// One entry for each thing paid, as the day, a space, and the quest or the word chest.
        /// </summary>
        readonly HashSet<string> _paid = [];

        public int Gems { get; private set; }
        public int PaidTwice { get; private set; }
        public int Paid => _paid.Count;
        /// <summary>
        /// Days on which something was paid, not days that went by.
        /// </summary>
        public int Days => _paid.Select(static paid => paid.Split(' ')[0]).Distinct().Count();

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct)
        {
            string function = request.RequestUri.Segments[^1];
            string asked = function.StartsWith("questClaim", StringComparison.Ordinal)
                ? await request.Content.ReadAsStringAsync(ct)
                : "";
            HttpResponseMessage answer = await base.SendAsync(request, ct);
            if (asked.Length == 0)
                return answer;
            // Buffered, so that the body can be read here and once more by the device.
            await answer.Content.LoadIntoBufferAsync(ct);
            // Claims of all three kinds are read in this one shape. An idempotent answer only
            // repeats an earlier one and pays nothing, so it isn't entered.
            if (
                _json.Read<BackendEnvelope<QuestClaimAllResponse>>(await answer.Content.ReadAsStringAsync(ct))
                is not { data: { ok: true, idempotent: false } granted }
            )
                return answer;
            // The day is the third part of the key, so x:y:z gives z. It comes from the device's
            // request, and a claim sent again after midnight under its old key stays with its old
            // day.
            string day = _json.Read<QuestClaimRewardRequest>(asked) is { } wish
                ? wish.idempotencyKey.Split(':')[2]
                : "";
            lock (_lock)
            {
                int gems = granted
                    .rewards.Where(static reward => reward.itemId == "StarGem")
                    .Sum(static reward => reward.count);
                Gems += gems;
                // A single claim names its quest in the request, the others list theirs in the
                // answer.
                List<string> paid =
                    function == "questClaimReward"
                        ? [_json.Read<QuestClaimRewardRequest>(asked).questId]
                        : [.. granted.claimedQuests];
                // No quests alone bring so much.
                if (gems >= OfChest)
                    paid.Add("chest");
                // Add says false for an entry that is already there: the first payment of a quest
                // on a day counts 0, and a second one 1.
                PaidTwice += paid.Count(one => !_paid.Add($"{day} {one}"));
            }
            return answer;
        }
    }
}
