using Engine;
using OutGame.Backend;
using Server;

/// <summary>
/// A player does daily quests and takes their rewards over a bad line; the power fails at random moments, and days end.
/// Each quest and each chest must be paid once, and device and server must count the same.
/// </summary>
sealed class QuestKills(int kills, int claims, int seed)
{
    const int LongestLifeSeconds = 20,
        Gems = 300,
        GemsOfChest = 130;

    static readonly string[] _refused =
    [
        "questClaimReward",
        "questClaimAll",
        "questClaimMilestone",
        "questGetDailyStatus",
        "questReportProgress",
    ];

    static readonly DailyQuestType[] _kinds = Enum.GetValues<DailyQuestType>();

    readonly Random _chance = new(seed);
    readonly Findings _wrong = new();
    Books _books;
    Device _device;
    int _pressed;
    bool _isLast;

    [Trial(
        "--quest-kills",
        "cuts the power while a player does quests and takes their rewards over a bad line and many "
            + "midnights, and checks that each is paid once"
    )]
    public static int Run(int kills = 5, int claims = 200, int seed = 1) => new QuestKills(kills, claims, seed).Try();

    int Try()
    {
        Content content = ServerContent.Read();
        var wall = new WallClock();
        using var server = new OwnServer(wall, content);
        _books = new Books(server);
        _device = new Device(_chance, wall, _books);
        for (int life = 0; !_isLast; life++)
        {
            _isLast = _device.Cuts >= kills && _pressed >= claims;
            _device.Live("ground", life + 1, driver => Live(driver, life, wall));
        }
        Trials.Tell(
            new
            {
                cuts = _device.Cuts,
                pressed = _pressed,
                days = _books.Days,
                paid = _books.Paid,
                paidTwice = _books.PaidTwice,
                wrong = _wrong.Count,
            }
        );
        return _wrong.Count + _books.PaidTwice == 0 ? 0 : 1;
    }

    void Live(GameDriver driver, int life, WallClock wall)
    {
        _device.Enter();
        driver.Find<GameManager>().SetState(GameManager.GameState.Camp);
        DailyQuestManager quests = driver.Find<DailyQuestManager>();
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        Task begun = purse.InitializeCurrency();
        _device.Until(() => begun.IsCompleted && quests.IsInitialized);
        if (life % 5 == 0 || _isLast)
        {
            // Now and then the line is good, and then device and server must agree.
            _device.Until(static () => ServerView.KnowsAll);
            _device.Step(600);
            Compare(driver, quests, purse);
        }
        if (_isLast)
            return;
        Popups.Open<DailyQuestPopupUI>();
        _device.Step(120);
        DailyQuestUIController popup = Popups.Get<DailyQuestPopupUI>().Object.Get<DailyQuestUIController>();
        _device.CutAt(_chance.Next(1, 200));
        _device.Use(LongestLifeSeconds, () =>
        {
            if (_chance.Next(30) == 0)
                BadLine.Trouble(driver.Server, _chance, lost: 6, cut: 8, _refused);
            if (_chance.Next(20) == 0)
                quests.ReportProgress(_kinds[_chance.Next(_kinds.Length)], _chance.Next(1, 30));
            if (_chance.Next(25) == 0 && Popups.Get<RewardPopup>() is { IsOpen: true } gifts)
                gifts.Close();
            if (_chance.Next(10) == 0)
                Press(quests, popup);
            if (_chance.Next(2000) == 0)
                wall.Begin += TimeSpan.FromHours(_chance.Next(1, 30));
        });
        if (_chance.Next(3) == 0)
            wall.Begin += TimeSpan.FromHours(_chance.Next(12, 30));
    }

    void Press(DailyQuestManager quests, DailyQuestUIController popup)
    {
        int before = quests.ClaimedSelectedQuestCount;
        bool hadChest = quests.MilestoneClaimed;
        switch (_chance.Next(4))
        {
            case 0:
                popup.OnClaimAllClicked();
                break;
            case 1:
                popup.OnMilestoneRewardClicked();
                break;
            default:
                if (quests.GetClaimableQuests() is { Count: > 0 } done)
                    popup.OnQuestClaimRequested(done[_chance.Next(done.Count)]).Watch("a reward");
                break;
        }
        _pressed += Math.Max(0, quests.ClaimedSelectedQuestCount - before);
        if (quests.MilestoneClaimed && !hadChest)
            _pressed++;
    }

    void Compare(GameDriver driver, DailyQuestManager quests, UserCurrencyManager purse)
    {
        driver.Ask(_ => purse.SyncBalancesAsync(silent: true));
        int there = _device.Balance("StarGem");
        _wrong.Expect(
            there == Gems + _books.Gems,
            $"{there} gems on the server, and all that it has paid comes to {Gems + _books.Gems}"
        );
        _wrong.Expect(
            (purse.StarGem, RewardSettlement.GetDisplayStarGem()) == (there, there),
            $"{purse.StarGem} gems on the device, {RewardSettlement.GetDisplayStarGem()} seen, and {there} on "
                + "the server"
        );
        QuestDailyStatusResponse today = driver.Ask(BackendClients.Quest.GetDailyStatusAsync);
        if (today.currentDate != quests.CurrentDailyId)
            return;
        string[] claimed =
        [
            .. today.questEntries.Where(static quest => quest.claimed).Select(static quest => quest.questId).Order(),
        ];
        _wrong.Expect(
            claimed.SequenceEqual(quests.ClaimedQuests.Order()) && today.milestoneClaimed == quests.MilestoneClaimed,
            $"{today.currentDate}: {string.Join(' ', quests.ClaimedQuests)} {quests.MilestoneClaimed} on the "
                + $"device, {string.Join(' ', claimed)} {today.milestoneClaimed} on the server"
        );
    }

    /// <summary>Notes what the server pays, even if the answer is lost on its way.</summary>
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
            string function = request.RequestUri.Segments[^1];
            string asked = function.StartsWith("questClaim", StringComparison.Ordinal)
                ? await request.Content.ReadAsStringAsync(ct)
                : "";
            HttpResponseMessage answer = await base.SendAsync(request, ct);
            if (asked.Length == 0)
                return answer;
            await answer.Content.LoadIntoBufferAsync(ct);
            if (
                _json.Read<BackendEnvelope<QuestClaimAllResponse>>(await answer.Content.ReadAsStringAsync(ct))
                is not { data: { ok: true, idempotent: false } granted }
            )
                return answer;
            QuestClaimRewardRequest wish = _json.Read<QuestClaimRewardRequest>(asked);
            string day = wish.idempotencyKey.Split(':')[2];
            lock (_lock)
            {
                int gems = granted
                    .rewards.Where(static reward => reward.itemId == "StarGem")
                    .Sum(static reward => reward.count);
                Gems += gems;
                List<string> paid = function == "questClaimReward" ? [wish.questId] : [.. granted.claimedQuests];
                // Quests alone never bring that much.
                if (gems >= GemsOfChest)
                    paid.Add("chest");
                PaidTwice += paid.Count(one => !_paid.Add($"{day} {one}"));
            }
            return answer;
        }
    }
}
