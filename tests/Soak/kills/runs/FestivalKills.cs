/*
 * Starts songs, cuts the power in the middle of them, and keeps books on what the server answers.
 * Begin signs in and finds an event with a minigame, Play makes a random number of steps and then
 * cuts the power, and Compare plays on and checks the totals. The totals don't come from the game:
 * Note reads them from the traffic that WayTo passes through Books. They add up over the lives, so
 * one check covers all songs.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A player plays songs of the festival, and the power fails at random moments. Each song that the server knows must be
/// settled and paid once, and must never prevent the next one.
/// </summary>
sealed class FestivalKills(int kills, int seed) : PowerCuts(kills, seed)
{
    const int LongestLifeSeconds = 45,
        MinutesBetweenLives = 100;

    /// <summary>The songs that the server has heard of, and how often it has settled each.</summary>
    readonly Dictionary<string, int> _settled = [];
    /// <summary>
    /// The first is a sum over new settlements, the second is overwritten by each answer that
    /// counts, so they agree only if nothing else changes the balance.
    /// </summary>
    long _paid,
        _balance;
    int _results;
    GenericEventStatus _festival;

    [Trial(
        "--festival-kills",
        "cuts the power at random moments of a song, and checks that each was settled once and the next one began"
    )]
    public static int Run(int kills = 5, int seed = 1) => new FestivalKills(kills, seed).Try();

    protected override object Figures =>
        new
        {
            songs = _settled.Count,
            results = _results,
            paid = _paid,
        };

    protected override HttpMessageHandler WayTo(OwnServer server) => new Books(server, Note);

    protected override void BetweenLives() => Wall.Begin += TimeSpan.FromMinutes(MinutesBetweenLives);

    protected override void Begin(GameDriver driver)
    {
        driver.SignIn();
        if (Life == 0)
            driver.Ask(_ => Server.MarkDeveloper(AuthRuntimeContext.Uid));
        _festival = WaitForFestival(driver);
    }

    protected override void Play(GameDriver driver)
    {
        // Between one step and 44 seconds: the upper bound of Next is excluded, and less than a
        // second is taken off, so that the cut can fall on any step.
        int steps = Chance.Next(1, LongestLifeSeconds) * Clock.StepsPerSecond - Chance.Next(Clock.StepsPerSecond);
        if (Chance.Next(4) == 0)
            driver.Server.LostAnswers = 1;
        PlaySongs(driver, steps, mostSongs: int.MaxValue);
        Device.Cut();
    }

    protected override void Compare(GameDriver driver)
    {
        // A song still running is played out first, then one more is begun. If the steps run out
        // before it is settled, its count stays 0 and the check below fails.
        PlaySongs(driver, 3 * LongestLifeSeconds * Clock.StepsPerSecond, mostSongs: 1);
        foreach ((string song, int times) in _settled)
            Wrong.Expect(times == 1, $"{song} was settled {times} times");
        Wrong.Expect(_paid == _balance, $"{_paid} were paid, and {_balance} are there");
        Wrong.Expect(_settled.Count >= Kills / 2, $"only {_settled.Count} songs began");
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

    void PlaySongs(GameDriver driver, int steps, int mostSongs)
    {
        for (; steps > 0; steps--)
        {
            if (!MoonFestivalPlayController.IsRunning)
            {
                // Compared before it is lowered, so a limit of 1 begins one song and returns once
                // that has ended.
                if (mostSongs-- == 0)
                    return;
                // Not awaited, because the loop itself has to make the steps during which the song
                // goes on.
                MoonFestivalPlayController
                    .Create(
                        driver.Content.All<GenericEventResources>().First(),
                        _festival,
                        Chance.Next(3),
                        Chance.Next(1, 6),
                        onClosed: null
                    )
                    .BeginAsync()
                    .Watch("a song");
            }
            if (steps % 30 == 0)
                Press(driver);
            Device.Step();
        }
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
            Wall.Begin += TimeSpan.FromDays(1);
        }
    }

    void Note(Books.Entry entry)
    {
        if (
            !entry.Function.Contains("GenericEvent", StringComparison.Ordinal)
            || !entry.Function.EndsWith("Run", StringComparison.Ordinal)
            || entry.Told<GenericEventResponse>() is not { } told
        )
            return;
        string song = entry.Asked<GenericEventRequest>().runId;
        _balance = told.status.balance;
        // A song counts from its first answer, even a begin, so one that is never settled stays at
        // 0 and is found.
        _settled.TryAdd(song, 0);
        // A repeated answer still refreshes the balance above, but adds neither a settlement nor a
        // payment.
        if (entry.Function.EndsWith("BeginRun", StringComparison.Ordinal) || told.idempotent)
            return;
        _settled[song]++;
        _paid += told.confirmedMinigameGrantedAmount;
    }
}
