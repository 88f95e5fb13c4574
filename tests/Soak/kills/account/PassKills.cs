using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// A player buys points for a pass and takes its rewards over a bad line; the power fails at random moments, and
/// seasons end. Each level must be paid once on each side of the pass, and no unpaid one may seem taken.
/// </summary>
sealed class PassKills(int kills, int presses, int seed)
{
    const int LongestLifeSeconds = 20,
        Gems = 300,
        Levels = 100,
        PointsForLevel = 2,
        MostStages = 50;
    const string Stages = "stage_clear_main_001",
        Claim = "gamePassClaimAll",
        Purchase = "passAddExp";

    static readonly string[] _refused = [Claim, Purchase, "gamePassGetDetail", "gamePassGetList"];

    readonly Random _chance = new(seed);
    readonly Findings _wrong = new();
    readonly WallClock _wall = new();
    Books _books;
    Device _device;
    int _pressed,
        _stages;
    OwnServer _server;
    bool _isLast;

    [Trial(
        "--pass-kills",
        "cuts the power while a player buys points for a pass and takes its rewards over a bad line and many "
            + "seasons, and checks that each level is paid once"
    )]
    public static int Run(int kills = 5, int presses = 200, int seed = 1) => new PassKills(kills, presses, seed).Try();

    int Try()
    {
        Content content = ServerContent.Read();
        PassRules season = content.All<PassRules>().First(static rules => rules.mode == PassMode.Xp);
        season.levels = Levels;
        season.needed = PointsForLevel;
        using OwnServer server = _server = new(_wall, content);
        _books = new Books(_server);
        _device = new Device(_chance, _wall, _books);
        for (int life = 0; !_isLast; life++)
        {
            _isLast = _device.Cuts >= kills && _pressed >= presses;
            _device.Live("ground", life + 1, driver => Live(driver, life));
        }
        Trials.Tell(
            new
            {
                cuts = _device.Cuts,
                pressed = _pressed,
                passes = _books.Passes,
                levelsPaid = _books.Paid,
                purchases = _books.Purchases,
                paidTwice = _books.PaidTwice,
                wrong = _wrong.Count,
            }
        );
        return _wrong.Count + _books.PaidTwice == 0 ? 0 : 1;
    }

    void Live(GameDriver driver, int life)
    {
        _device.Enter();
        if (life == 0)
            driver.Ask(_ => _server.MarkDeveloper(AuthRuntimeContext.Uid));
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        _device.Finish(purse.InitializeCurrency());
        if (life % 3 == 0 && _stages < MostStages)
            ClearNextStage(driver);
        List<PassService.BattlePassListEntry> all = driver.Ask(static _ =>
            PassService.GetBattlePassListAsync(forceRefresh: true)
        );
        if (life % 5 == 0 || _isLast)
        {
            // Now and then the line is good, and then device and server must agree.
            _device.Until(static () => ServerView.KnowsAll);
            _device.Step(600);
            Compare(driver, purse, [all[0].passId, Stages]);
        }
        if (_isLast)
            return;
        UsePass(driver, _chance.Next(6) == 0 ? Stages : all[0].passId);
        if (_chance.Next(3) == 0)
            _wall.Begin += TimeSpan.FromDays(_chance.Next(1, 20));
    }

    /// <summary>Clears one more stage, because one of the passes rewards stages.</summary>
    void ClearNextStage(GameDriver driver)
    {
        driver.Ask(ct => BackendClients.Save.SetHighestNormalStageClearedForDevCheatAsync(_stages, ct));
        driver.Ask(static _ => CampaignProgressService.RefreshAsync());
        _stages++;
    }

    /// <summary>Buys points and takes rewards until the power fails.</summary>
    void UsePass(GameDriver driver, string meant)
    {
        driver.Find<PopupCanvasManager>().OpenPassUIBattlePass(meant, openPurchaseConfirmBattlePass: false);
        _device.Step(60);
        PassUIBattlePassController pass = driver.Find<PassUIBattlePassController>();
        _device.CutAt(_chance.Next(1, 300));
        _device.Use(LongestLifeSeconds, () =>
        {
            if (_chance.Next(30) == 0)
                BadLine.Trouble(driver.Server, _chance, lost: 6, cut: 8, _refused);
            if (_chance.Next(25) == 0 && Popups.Get<RewardPopup>() is { IsOpen: true } gifts)
                gifts.Close();
            if (_chance.Next(10) == 0)
                Press(pass);
        });
    }

    void Press(PassUIBattlePassController screen)
    {
        if (screen.Pass is not { } pass || screen.claimAllButton.IsWaiting)
            return;
        if (PassService.HasClaimablePassReward(pass) && !ClaimUiGate.IsBusy)
        {
            _pressed++;
            screen.claimAllButton.Press().Watch("taking rewards");
        }
        else if (pass.progressionMode == PassMode.Xp && PassService.GetReachedPassLevel(pass) < Levels)
        {
            PurchaseConfirmPopupPassPointController question = Popups.Get<PurchaseConfirmPopupPassPointUI>().Controller;
            // He may also press again for the same points, while it is unknown what became of the last press.
            if (!question.Object.IsOn)
                question.Open(pass, _chance.Next(1, 4));
            if (question.confirmButton.IsWaiting)
                return;
            _pressed++;
            question.confirmButton.Press().Watch("buying points");
        }
    }

    void Compare(GameDriver driver, UserCurrencyManager purse, IEnumerable<string> passes)
    {
        driver.Ask(_ => purse.SyncBalancesAsync(silent: true));
        int there = _device.Balance("StarGem"),
            told = Gems + _books.Gems - _books.Spent;
        _wrong.Expect(there == told, $"{there} gems on the server, and all that it has paid and sold comes to {told}");
        _wrong.Expect(
            (purse.StarGem, RewardSettlement.GetDisplayStarGem()) == (there, there),
            $"{purse.StarGem} gems on the device, {RewardSettlement.GetDisplayStarGem()} seen, and {there} on "
                + "the server"
        );
        foreach (string id in passes)
        {
            PassService.BattlePassDetail pass = driver.Ask(_ =>
                PassService.GetBattlePassDetailAsync(id, forceRefresh: true)
            );
            int free = _books.Highest(id, "free"),
                premium = _books.Highest(id, "premium");
            _wrong.Expect(
                (pass.freeClaimedLevel, pass.premiumClaimedLevel) == (free, premium),
                $"{id}: {pass.freeClaimedLevel} and {pass.premiumClaimedLevel} are seen as taken, {free} and "
                    + $"{premium} were paid"
            );
        }
    }

    /// <summary>Notes what the server pays and sells, even if the answer is lost on its way.</summary>
    sealed class Books(HttpMessageHandler server) : DelegatingHandler(server)
    {
        static readonly WireJson _json = new();

        readonly Lock _lock = new();
        readonly HashSet<(string Pass, string Side, int Level)> _paid = [];

        public int Gems { get; private set; }
        public int Spent { get; private set; }
        public int Purchases { get; private set; }
        public int PaidTwice { get; private set; }
        public int Paid => _paid.Count;
        public int Passes => _paid.Select(static paid => paid.Pass).Distinct().Count();

        public int Highest(string pass, string side) =>
            _paid
                .Where(paid => (paid.Pass, paid.Side) == (pass, side))
                .Select(static paid => paid.Level)
                .DefaultIfEmpty()
                .Max();

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct)
        {
            string function = request.RequestUri.Segments[^1];
            string asked = function is Purchase ? await request.Content.ReadAsStringAsync(ct) : "";
            HttpResponseMessage answer = await base.SendAsync(request, ct);
            if (function is not (Claim or Purchase))
                return answer;
            await answer.Content.LoadIntoBufferAsync(ct);
            string told = await answer.Content.ReadAsStringAsync(ct);
            lock (_lock)
            {
                if (
                    function == Claim
                    && _json.Read<BackendEnvelope<PassClaimAllResponse>>(told)
                        is { data: { ok: true, idempotent: false } granted }
                )
                {
                    Gems += granted
                        .rewards.Where(static reward => reward.itemId == "StarGem")
                        .Sum(static reward => reward.count);
                    PaidTwice += granted.claimedLevels.Count(level =>
                        !_paid.Add((granted.passId, level.track, level.level))
                    );
                }
                else if (
                    function == Purchase
                    && _json.Read<BackendEnvelope<PassAddExpResponse>>(told)
                        is { data: { ok: true, idempotent: false } }
                )
                {
                    Spent += _json.Read<PassAddExpRequest>(asked).points;
                    Purchases++;
                }
            }
            return answer;
        }
    }
}
