/*
 * Sweeps one stage over and over, with star wins and gift claims in between, and then checks
 * tickets, satiety, seeds and gems against each other. Begin prepares the account in its first
 * life and notes the balances from which Compare counts. Sweep sorts each attempt by its answer
 * into _paid, _repeated or _cutOff, and from these follow the limits for the tickets that may be
 * gone. Compare calls Settle first, which repeats the requests that may be open. Powered stands
 * between game and server and stops requests once the power is off.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A player keeps sweeping a stage, wins stars and takes their gifts over a bad line, and the power fails at random
/// moments. Each sweep must have cost one ticket and its satiety once, and device and server must count the same.
/// </summary>
sealed class MapKills(int kills, int seed) : PowerCuts(kills, seed)
{
    /// <summary>
    /// Plenty is both the first satiety and the number of tickets, and Compare subtracts from it.
    /// Cleared and Floors go into each sweep and again into the expected seeds, so both places must
    /// use the same values.
    /// </summary>
    const int Plenty = 10_000_000,
        LongestLifeSeconds = 200,
        Cleared = 12,
        Floors = 10;

    static readonly string[] _functions = ["campaignSweep", "gameCampaignAutoClearStars", "campaignClaimStarRewards"];

    /// <summary>
    /// The index counts from 0, so the twelfth stage has index 11.
    /// </summary>
    readonly CampaignStageRoute _route = new()
    {
        chapterId = CampaignProgressService.Chapter1Id,
        stageIndex = Cleared - 1,
    };
    /// <summary>
    /// _paid counts sweeps that were answered with success, and _repeated those among them that the
    /// server had already booked. _cutOff counts sweeps that ended in an IOException, so they are
    /// missing from _paid.
    /// </summary>
    int _sweeps,
        _paid,
        _repeated,
        _cutOff,
        _seedsBefore,
        _gemsBefore,
        _claims;

    [Trial(
        "--map-kills",
        "cuts the power while somebody sweeps stages and takes gifts for stars over a bad line, and compares what "
            + "device and server count"
    )]
    public static int Run(int kills = 5, int seed = 1) => new MapKills(kills, seed).Try();

    protected override object Figures =>
        new
        {
            sweeps = _sweeps,
            paid = _paid,
            repeated = _repeated,
            cutOff = _cutOff,
            claims = _claims,
        };

    protected override void Prepare(Content content)
    {
        Economy economy = content.Get<Economy>(Economy.ResourceName);
        economy.stamina.atFirst = Plenty;
        economy.dailyAccelerationTickets = Plenty;
    }

    /// <summary>
    /// HasPower is asked anew at each request through the function; a value read here would stay
    /// the same after the cut.
    /// </summary>
    protected override HttpMessageHandler WayTo(OwnServer server) => new Powered(server, () => Device.HasPower);

    protected override void Begin(GameDriver driver)
    {
        base.Begin(driver);
        Device.Finish(driver.Find<UserCurrencyManager>().InitializeCurrency());
        // Later lives go on with the same account. Running Open again would move the starting
        // balances and spoil the differences in Compare.
        if (Life == 0)
            Open(driver);
        Device.Finish(CampaignProgressService.RefreshAsync());
    }

    protected override void Play(GameDriver driver)
    {
        Task<bool>? press = null;
        Device.CutAt(Chance.Next(1, 200));
        Device.Use(LongestLifeSeconds, () =>
        {
            // While a sweep is running nothing else is started. Otherwise one step in twenty acts.
            if (press is { IsCompleted: false } || Chance.Next(20) > 0)
                return;
            Trouble(driver.Server, Chance);
            // Ten of twelve draws sweep. Stars and gifts aren't kept in press, so a sweep can
            // start while they are still on their way.
            switch (Chance.Next(12))
            {
                case 0:
                    WinStars().Watch("stars");
                    break;
                case 1:
                    _claims++;
                    TakeGifts();
                    break;
                default:
                    press = Sweep(Chance.Next(1, 3));
                    break;
            }
        });
    }

    protected override void Compare(GameDriver driver)
    {
        Settle();
        Wrong.Expect(_paid >= Kills, $"only {_paid} sweeps were paid");
        ServerAuthorityData own = driver.Find<SaveLoadDataManager>().Server;
        int satiety = driver.Ask(BackendClients.Wallet.GetSatietyAsync).satiety,
            seeds = Device.Balance("StarSeed"),
            gems = Device.Balance("StarGem");
        int tickets = Device.InBag("acceleration_ticket");
        CampaignProgressData told = driver.Ask(BackendClients.Campaign.GetProgressAsync).campaignProgress;
        Wrong.Expect(
            (own.satiety, own.starSeed, own.starGem, own.accelerationTicket) == (satiety, seeds, gems, tickets),
            $"the device counts {(own.satiety, own.starSeed, own.starGem, own.accelerationTicket)}, and the "
                + $"server {(satiety, seeds, gems, tickets)}"
        );
        // A sweep costs one ticket whatever its stake, while satiety is paid by stake. The satiety
        // that is gone, divided by the price of a run, therefore gives the sum of all stakes.
        int spent = Plenty - tickets,
            stakes = (Plenty - satiety) / RunEntry.Price;
        // A sweep that was cut off may have cost a ticket, and a repeated answer may belong to one
        // that is already counted. With 20 paid, 3 repeated and 1 cut off, 17 to 21 tickets may be
        // gone.
        Wrong.Expect(
            spent <= _paid + _cutOff && spent >= _paid - _repeated,
            $"{spent} tickets went, and {_paid} sweeps were answered, {_repeated} of them again"
        );
        // Seeds grow with the stake: a sweep with stake 2 must have paid twice the amount for one.
        Wrong.Expect(
            seeds - _seedsBefore == stakes * StarSeedReward.Amount(Cleared, Floors, multiplier: 1, scale: 1),
            $"{stakes} stakes have paid {seeds - _seedsBefore} seeds"
        );
        // Stakes are 1 or 2, so 10 tickets allow 10 to 20 of them.
        Wrong.Expect(stakes >= spent && stakes <= 2 * spent, $"{stakes} stakes for {spent} tickets");
        // The value is taken from the catalog for the gifts that the server lists as claimed, so a
        // gift that was paid twice leaves more gems than this.
        int worth = driver
            .Find<StageManager>()
            .CampaignCatalog.starRewardMilestones.Where(gift => told.claimedStarRewardIds.Contains(gift.rewardId))
            .Sum(static gift => gift.shineCrystalAmount);
        Wrong.Expect(
            gems - _gemsBefore == worth,
            $"{told.claimedStarRewardIds.Count} gifts have paid {gems - _gemsBefore} gems"
        );
        // Both lists are sorted, since only their content has to agree and not the order of the
        // claims.
        Wrong.Expect(
            own.campaignProgress.claimedStarRewardIds.Order().SequenceEqual(told.claimedStarRewardIds.Order()),
            "the device knows of other gifts"
        );
        // Three stars for each of the twelve stages make 36. At least one gift must be claimed, or
        // the check of the gems would have compared nothing.
        Wrong.Expect(
            CampaignProgressService.GetTotalNormalStars() == 3 * Cleared && told.claimedStarRewardIds.Count > 0,
            $"{CampaignProgressService.GetTotalNormalStars()} stars and {told.claimedStarRewardIds.Count} gifts"
        );
    }

    /// <summary>
    /// Repeats every request that may have got no answer, and waits until the server has heard of everything.
    /// </summary>
    void Settle()
    {
        // An open sweep may have had either stake, so both are sent once more.
        for (int stake = 1; stake <= 2; stake++)
            Device.Finish(Sweep(stake));
        // The stars come first, because TakeGifts claims the gifts that are open at that moment.
        Device.Finish(WinStars());
        TakeGifts();
        Device.Step();
        // TakeGifts isn't awaited, so its claim is still on its way here.
        Device.Until(static () => ServerView.KnowsAll);
        Device.Step(30 * Clock.StepsPerSecond);
    }

    static void TakeGifts() =>
        ClaimPendingOverlay
            .EnqueueCampaignStarRewardsClaim(AuthRuntimeContext.Uid, [.. new StarGifts().Open])
            .Watch("gifts");

    void Open(GameDriver driver)
    {
        // The mark must be finished before the next request, which sets the cleared stage by a
        // call for developers.
        Task marked = Server.MarkDeveloper(AuthRuntimeContext.Uid);
        driver.StepUntil(() => marked.IsCompleted, maxSeconds: 60);
        driver.Ask(ct => BackendClients.Save.SetHighestNormalStageClearedForDevCheatAsync(Cleared - 1, ct));
        driver.Ask(ct => BackendClients.SweepTicket.ClaimPackageDailySupplyAsync("all of them", ct));
        // Noted after the account is set up and before the first sweep, so that Compare sees what
        // the play itself has brought.
        _seedsBefore = Device.Balance("StarSeed");
        _gemsBefore = Device.Balance("StarGem");
        driver.FinishSaving();
    }

    /// <summary>
    /// Gives true when the server has answered with success. Errors of the backend and a failed
    /// save end in false; other exceptions go on to the caller.
    /// </summary>
    async Task<bool> Sweep(int stake)
    {
        _sweeps++;
        try
        {
            CampaignSweepResponse answer = await CampaignProgressService.SweepAsync(_route, stake, Cleared, Floors);
            if (answer.ok)
                _paid++;
            if (answer is { ok: true, idempotent: true })
                _repeated++;
            return answer.ok;
        }
        catch (Exception problem) when (problem is BackendApiException or BackendCallException)
        {
            // Such a sweep is in _sweeps alone. If the server has booked it all the same, a later
            // repeat is expected to bring the answer.
            return false;
        }
        catch (IOException)
        {
            // The server has answered, and the power failed while the answer was being saved.
            _cutOff++;
            return false;
        }
    }

    /// <summary>
    /// Asks for the stars of stages 0 to 11 in one request, the same at each call. Errors of the
    /// backend are dropped, because Settle asks once more at the end.
    /// </summary>
    static async Task WinStars()
    {
        try
        {
            await CampaignProgressService.AutoClearStarsAsync(
                Plenty,
                [
                    .. Enumerable
                        .Range(0, Cleared)
                        .Select(stage => new CampaignAutoClearCandidate
                        {
                            route = new() { chapterId = CampaignProgressService.Chapter1Id, stageIndex = stage },
                        }),
                ]
            );
        }
        catch (Exception problem) when (problem is BackendApiException or BackendCallException) { }
    }

    /// <summary>
    /// Sets each of these switches anew, so a cut or refusing line from the last action doesn't
    /// last. On average one action in twelve finds the line cut.
    /// </summary>
    static void Trouble(SteppedLine line, Random chance)
    {
        line.IsDouble = chance.Next(3) == 0;
        line.DelaySeconds = chance.Next(3) * 0.1;
        line.LostAnswers = chance.Next(4) == 0 ? 1 : 0;
        line.LostRequests = chance.Next(8) == 0 ? 1 : 0;
        line.IsCut = chance.Next(12) == 0;
        line.IsRefusing = chance.Next(12) == 0;
        line.Troubled = _functions;
    }

    /// <summary>Sends nothing more once the power has failed, not even in the same step.</summary>
    sealed class Powered(HttpMessageHandler server, Func<bool> hasPower) : HttpMessageHandler
    {
        /// <summary>
        /// The server is used by later games too, so disposing of the invoker must not take it
        /// along.
        /// </summary>
        readonly HttpMessageInvoker _way = new(server, disposeHandler: false);

        /// <summary>
        /// Fails in the way of a broken connection, so the game meets an error that it also knows
        /// from a bad line.
        /// </summary>
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct) =>
            hasPower()
                ? _way.SendAsync(request, ct)
                : Task.FromException<HttpResponseMessage>(new HttpRequestException("The power is gone."));
    }
}
