using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>
/// One run after another ends on a line that loses, delays and doubles, and now and then the power goes. Each result
/// must come at most a second later than without a server, no stage that was open may close, and in the end device and
/// server must count the same.
/// </summary>
static class RunEnds
{
    const int EndsOfLife = 25;
    const double LongestDelaySeconds = 1,
        PictureSeconds = 0.05;

    [Trial("--run-ends", "ends so many runs over a bad line, and compares what device and server count")]
    public static int Play(int ends = 50, int seed = 1, int players = 1)
    {
        var wrong = new List<string>();
        var later = new Spread();
        (int won, int lost, int cuts, int answered) = (0, 0, 0, 0);
        for (int player = 0; player < players; player++)
        {
            var (chance, wall, files) = (new Random(seed * 1000 + player), new WallClock(), new ForgetfulFiles());
            using var server = new OwnServer(wall);
            long earned = 0;
            int lives = Math.Max(1, ends / players / EndsOfLife);
            for (int life = 0; life <= lives; life++)
            {
                GameDriver driver = GameDriver.Start(
                    "1.Game",
                    seed: life + 1,
                    files: files,
                    server: new LastingServer(server),
                    wallClock: wall
                );
                GameManager game = driver.Find<GameManager>();
                SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
                TransitionCanvasManager covers = driver.Find<TransitionCanvasManager>();
                try
                {
                    driver.SignIn();
                    Until(() =>
                        game is { onTransition: false, CurrentState: GameManager.GameState.Camp } && !covers.IsCovered
                    );
                    if (save.Continues.Waiting is not null)
                    {
                        Until(static () => Popups.Get<ContinuePopup>().IsOpen);
                        driver.GiveUpOldRun();
                        Until(() => save.CanSave);
                    }
                    double usual = TimeResult(() => covers.ShowResultWithTransition(isVictory: true, [], null));
                    if (life == lives)
                    {
                        Until(static () =>
                            DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Instance.FirebaseUid).Count == 0
                        );
                        driver.Run(5);
                        Compare();
                        break;
                    }
                    files.CallsLeft = chance.Next(3) == 0 ? chance.Next(20, 600) : int.MaxValue;
                    for (int end = 0; end < EndsOfLife && files.CallsLeft > 0; end++)
                        End(usual);
                    if (files.CallsLeft > 0 && chance.Next(2) == 0)
                        driver.FinishSaving();
                }
                catch (IOException) { }
                finally
                {
                    if (files.CallsLeft <= 0)
                        cuts++;
                    wrong.AddRange(
                        driver
                            .Log.Errors.Where(_ => files.CallsLeft > 0)
                            .Select(error => $"player {player}, life {life}: {error}")
                    );
                    driver.Log.Errors.Clear();
                    try
                    {
                        driver.Dispose();
                    }
                    // What was still being written says that the power is gone.
                    catch (InvalidOperationException) when (files.CallsLeft <= 0) { }
                    files.Restart(chance);
                }

                void End(double usual)
                {
                    // What grows back pays for the next run, and each has to be walked.
                    Rest(TimeSpan.FromMinutes(55));
                    while (save.Server.satiety < RunEntry.Price && files.CallsLeft > 0)
                    {
                        Rest(TimeSpan.FromHours(1));
                        Calm(driver.Server);
                        Until(static () =>
                            DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Instance.FirebaseUid).Count == 0
                        );
                        Task<bool> fed = driver
                            .Find<UserCurrencyManager>()
                            .RefreshSatietyFromCloudAsync(showLoading: false);
                        Until(() => fed.IsCompleted);
                    }
                    Trouble(driver.Server, chance);
                    int open = save.Server.highestNormalStageCleared;
                    bool isWon = chance.Next(3) > 0;
                    if (files.CallsLeft <= 0)
                        return;
                    if (!game.RunEntry.TryPay())
                        throw new InvalidOperationException("Nobody pays for the run.");
                    save.BeginRun();
                    (save.Progress.currentStage, save.Progress.currentFloorInStage) = (
                        StageManager.Instance.GetUpcomingRunStartStage(),
                        isWon ? 9 : chance.Next(10)
                    );
                    game.SetState(GameManager.GameState.InRun);
                    game.RunEnd.Forget();
                    RunOutcome run = RunOutcome.Capture(save, StageManager.Instance, isWon);
                    earned += StarSeedReward.Amount(run.Order, run.Floors, run.Multiplier, run.Scale);
                    long answers = Game.Of<ServerConnection>().Answers;
                    double took =
                        TimeResult(isWon ? game.RunEnd.Win : game.RunEnd.Lose)
                        - usual
                        - (isWon ? 0 : RunEnd.SecondsToFall);
                    // Nobody saw it end.
                    if (files.CallsLeft <= 0)
                        return;
                    if (Game.Of<ServerConnection>().Answers > answers)
                        answered++;
                    later.Add(took * 1000);
                    if (took > LongestDelaySeconds + PictureSeconds)
                        wrong.Add($"player {player}, life {life}: a result came {took:F2} s later");
                    if (save.Server.highestNormalStageCleared < open)
                        wrong.Add($"player {player}, life {life}: stage {open + 1} has closed again");
                    if (save.ActiveRun.runInProgress)
                        wrong.Add($"player {player}, life {life}: the run is still there");
                    (won, lost) = isWon ? (won + 1, lost) : (won, lost + 1);
                    game.SetState(GameManager.GameState.Camp);
                    game.onTransition = false;
                }

                double TimeResult(Action show)
                {
                    double start = driver.Game.Clock.RealTime;
                    ResultPanel panel = covers.resultPanel;
                    show();
                    Until(() =>
                        panel.resultVictoryGO is { Object.IsActive: true }
                        || panel.resultDefeatGO is { Object.IsActive: true }
                    );
                    double took = driver.Game.Clock.RealTime - start;
                    bool isOpen = false;
                    covers.HideResultWithTransition(postAction: () => isOpen = true);
                    Until(() => isOpen);
                    return took;
                }

                void Compare()
                {
                    // As each sign-in does it.
                    ServerSnapshot.Apply(driver.Ask(ServerSnapshot.FetchAsync), appliesHighest: true, owner: null);
                    if (!driver.Ask(_ => driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true)))
                        throw new InvalidOperationException("The server doesn't tell the purse.");
                    SaveSnapshotServerFields told = driver.Ask(BackendClients.Save.GetSnapshotAsync).serverFields;
                    WalletBalancesResponse purse = driver.Ask(BackendClients.Wallet.GetBalancesAsync);
                    (int, long, int, int) here = (
                        save.Server.highestNormalStageCleared,
                        save.Server.starSeed,
                        save.Server.deathCount,
                        save.Server.clearCount
                    );
                    (int, long, int, int) there = (
                        told.highestNormalStageCleared,
                        purse.entries.Find(static one => one.currency == "StarSeed").amount,
                        told.runStats.deathCount,
                        told.runStats.clearCount
                    );
                    if (here != there)
                        wrong.Add($"player {player}: the device counts {here}, and the server {there}");
                    // An end that the disk never got isn't paid.
                    if (there.Item2 > earned)
                        wrong.Add($"player {player}: {there.Item2} star seeds were paid for {earned}");
                    Console.Error.WriteLine($"player {player}: {there}, earned {earned}");
                }

                void Until(Func<bool> happened)
                {
                    for (int steps = 1800 * Clock.StepsPerSecond; !happened() && files.CallsLeft > 0; steps--)
                    {
                        if (steps == 0)
                            throw new TimeoutException(
                                $"Nothing more happens in {game.CurrentState}, "
                                    + $"popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}."
                            );
                        driver.Step();
                        Rest(TimeSpan.FromSeconds(Clock.StepSeconds));
                    }
                }

                void Rest(TimeSpan time) => wall.Now += time;
            }
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    ends = won + lost,
                    won,
                    lost,
                    cuts,
                    answered,
                    millisecondsLater = new
                    {
                        median = later.At(0.5),
                        of99In100 = later.At(0.99),
                        most = later.Most,
                    },
                    wrong = wrong.Count,
                }
            )
        );
        foreach (string one in wrong.Take(40))
            Console.Error.WriteLine(one);
        return wrong.Count == 0 ? 0 : 1;
    }

    static void Calm(SteppedLine line) =>
        (line.IsDouble, line.DelaySeconds, line.LostAnswers, line.LostRequests, line.IsCut) = (false, 0, 0, 0, false);

    static void Trouble(SteppedLine line, Random chance)
    {
        (line.IsDouble, line.DelaySeconds, line.LostAnswers, line.LostRequests) = (
            chance.Next(4) == 0,
            chance.Next(4) * 0.4,
            0,
            0
        );
        if (chance.Next(4) == 0)
            line.LostAnswers = chance.Next(1, 4);
        if (chance.Next(8) == 0)
            line.LostRequests = 1;
        line.IsCut = chance.Next(10) == 0;
    }
}
