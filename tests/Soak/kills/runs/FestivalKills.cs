using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A player plays songs of the festival, and the power fails at random moments. Each song that the server knows must be
/// settled and paid once, and must never prevent the next one.
/// </summary>
sealed class FestivalKills(int kills, int seed)
{
    const int LongestLifeSeconds = 45,
        MinutesBetweenLives = 100;

    readonly Random _chance = new(seed);
    readonly WallClock _wall = new();
    OwnServer _server;
    Device _device;
    int _results;

    [Trial(
        "--festival-kills",
        "cuts the power at random moments of a song, and checks that each was settled once and the next one began"
    )]
    public static int Run(int kills = 5, int seed = 1) => new FestivalKills(kills, seed).Try();

    int Try()
    {
        var wrong = new Findings();
        using OwnServer server = _server = new(_wall);
        var notary = new Notary(_server);
        _device = new Device(_chance, _wall, notary);
        for (int life = 0; life <= kills; life++)
        {
            _device.Live("ground", life + 1, driver => Live(driver, life));
            _wall.Begin += TimeSpan.FromMinutes(MinutesBetweenLives);
        }
        foreach (string run in notary.Begun)
            if (notary.Settled.GetValueOrDefault(run) != 1)
                wrong.Add($"{run} was settled {notary.Settled.GetValueOrDefault(run)} times");
        if (notary.Paid != notary.Balance)
            wrong.Add($"{notary.Paid} were paid, and {notary.Balance} are there");
        wrong.Expect(notary.Begun.Count >= kills / 2, $"only {notary.Begun.Count} songs began");
        return wrong.Tell(
            new
            {
                kills,
                songs = notary.Begun.Count,
                results = _results,
                paid = notary.Paid,
            }
        );
    }

    void Press(GameDriver driver)
    {
        if (driver.Find<TransitionCanvasManager>().resultPanel.moonEventConfirmButton is { IsInReach: true } confirm)
        {
            _results++;
            confirm.Press();
        }
        else if (driver.Game.Scenes.Find<MoonFesUI>() is { } screen)
            (screen.skip.Object.IsOn ? screen.skip : screen.retry).Press();
    }

    void Live(GameDriver driver, int life)
    {
        driver.SignIn();
        if (life == 0)
            driver.Ask(_ => _server.MarkDeveloper(AuthRuntimeContext.Uid));
        GenericEventStatus festival = WaitForFestival(driver);
        bool isLast = life == kills;
        int seconds = isLast ? 3 * LongestLifeSeconds : _chance.Next(1, LongestLifeSeconds),
            steps = seconds * Clock.StepsPerSecond - _chance.Next(Clock.StepsPerSecond);
        if (!isLast && _chance.Next(4) == 0)
            driver.Server.LostAnswers = 1;
        MoonFestivalPlayController? play = null;
        for (; steps > 0; steps--)
        {
            if (!MoonFestivalPlayController.IsRunning)
            {
                if (play is not null && isLast)
                    break;
                play = MoonFestivalPlayController.Create(
                    driver.Content.All<GenericEventResources>().First(),
                    festival,
                    _chance.Next(3),
                    _chance.Next(1, 6),
                    onClosed: null
                );
                play.BeginAsync().Watch("a song");
            }
            if (steps % 30 == 0)
                Press(driver);
            _device.Step();
        }
        if (!isLast)
            _device.Cut();
    }

    GenericEventStatus WaitForFestival(GameDriver driver)
    {
        while (true)
        {
            GenericEventResponse now = driver.Ask(static ct =>
                BackendClients.GenericEvent.GetActiveEventsAsync(ct, forceRefresh: true)
            );
            if (now.events.Find(static one => one.minigameEnabled) is { } festival)
                return festival;
            _wall.Begin += TimeSpan.FromDays(1);
        }
    }

    /// <summary>Stands between the games and their server, and notes what the server grants.</summary>
    sealed class Notary(HttpMessageHandler server) : DelegatingHandler(server)
    {
        readonly WireJson _json = new();

        public HashSet<string> Begun { get; } = [];

        /// <summary>How often the end of each run was settled. Repeated answers don't count.</summary>
        public Dictionary<string, int> Settled { get; } = [];
        public long Paid { get; private set; }
        public long Balance { get; private set; }

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct)
        {
            string asked = request.Content is null ? "" : await request.Content.ReadAsStringAsync(ct);
            HttpResponseMessage answer = await base.SendAsync(request, ct);
            string function = request.RequestUri.AbsolutePath;
            if (
                !answer.IsSuccessStatusCode
                || !function.EndsWith("Run", StringComparison.Ordinal)
                || !function.Contains("GenericEvent", StringComparison.Ordinal)
            )
                return answer;
            GenericEventResponse told = _json
                .Read<BackendEnvelope<GenericEventResponse>>(await answer.Content.ReadAsStringAsync(ct))
                .data;
            string run = _json.Read<GenericEventRequest>(asked).runId;
            lock (Begun)
            {
                Balance = told.status.balance;
                if (function.EndsWith("BeginRun", StringComparison.Ordinal))
                    Begun.Add(run);
                else if (!told.idempotent)
                {
                    Settled[run] = Settled.GetValueOrDefault(run) + 1;
                    Paid += told.confirmedMinigameGrantedAmount;
                }
            }
            return answer;
        }
    }
}
