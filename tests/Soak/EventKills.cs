/*
 * Plays life after life on one device and one server, whose content is changed so that the events
 * outlast the trial. A life signs in, begins the run with the current number, picks up lanterns
 * and shells and settles the run after ten of each. The number goes up once that end is saved with
 * the power still on, so after a torn life the next one begins the same run and sends the same
 * keys again. When enough runs and lives are done, a last life sends what is left and reads both
 * balances.
 */
using System.Text.Json;
using Engine;
using OutGame.Backend;
using Server;

/// <summary>
/// Somebody gathers lanterns and shells on a line that is cut, loses and doubles, and the power goes at random moments.
/// A run that was torn away goes on, and its foes drop the same things again. In the end the server must have each of
/// them exactly once.
/// </summary>
static class EventKills
{
    /// <summary>
    /// InARun counts the drops of each coin in a run. LongestLife is in seconds and is an upper
    /// bound that isn't reached, as chance.Next(1, 6) gives 1 to 5.
    /// </summary>
    const int InARun = 10,
        LongestLife = 6;

    [Trial(
        "--event-kills",
        "cuts line and power while somebody gathers coins of events in runs, and looks whether the server has each "
            + "exactly once"
    )]
    public static int Run(int kills = 5, int runs = 3, int seed = 1)
    {
        Content content = ServerContent.Read();
        // They never end, and no day is full.
        foreach (ServerEvent one in content.All<ServerEvent>().Where(static one => one.dropsADay > 0))
            (one.dropsADay, one.round) = (100_000, new() { days = 3000, last = 3000 });
        var (chance, wall) = (new Random(seed), new WallClock());
        using var server = new OwnServer(wall, content);
        var device = new Device(chance, wall, server);
        (int run, int lives, int lanterns, int shells) = (0, 0, 0, 0);
        for (bool isOver = false; !isOver; lives++)
        {
            int waited = 0;
            try
            {
                device.Live("ground", lives + 1, driver =>
                {
                    driver.SignIn();
                    device.Step(30);
                    SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
                    save.InitializeFromLocal();
                    if (run >= runs && lives >= kills)
                    {
                        // Several rounds, because what is sent here may need answers that come
                        // only with further steps.
                        for (int tries = 0; tries < 5; tries++)
                        {
                            driver.Ask(static ct => GenericEventRuntime.FlushPendingAsync(ct));
                            RunSettlement.SettleLeft();
                            device.Step(5 * Clock.StepsPerSecond);
                        }
                        lanterns = (int)
                            driver
                                .Ask(static ct =>
                                    BackendClients.GenericEvent.GetActiveEventsAsync(ct, forceRefresh: true)
                                )
                                .events.Single(static one => one.resourceId == "harvest_lanterns")
                                .balance;
                        shells = driver.Ask(static ct => BackendClients.EventShell.GetStatusAsync(ct)).eventCoin;
                        isOver = true;
                        return;
                    }
                    // The runs are done but the kills aren't, so one more run is added and the
                    // expected sum grows with it. If 3 runs are done by life 4 and kills is 5,
                    // runs becomes 4 and 40 of each coin are expected.
                    if (run >= runs)
                        runs++;
                    driver.Ask(static ct => ShellCollectEventService.Instance.GetStatusAsync(ct, forceRefresh: true));
                    Begin(save);
                    if (chance.Next(3) == 0)
                        device.CutAt(chance.Next(1, 120));
                    bool isCalm = chance.Next(3) != 0;
                    if (!isCalm)
                        driver.Server.LostAnswers = 1;
                    driver.Server.IsDouble = chance.Next(3) == 0;
                    Item lantern = driver.Content.Get<Item>("HalloweenEventCurrency");
                    for (
                        int steps = chance.Next(1, LongestLife) * Clock.StepsPerSecond, found = 0;
                        steps > 0 && device.HasPower;
                        steps--
                    )
                    {
                        // A run whose end the server knows and the save doesn't: its foes drop no lanterns any more.
                        if (
                            steps % 20 == 0
                            && (
                                GenericEventRuntime.HasActiveMonsterDrop(
                                    DataManager.Instance.LootDB.GetLootTable(LootTableID.Monster_Common)
                                )
                                || isCalm && Waited() > 15
                            )
                        )
                        {
                            // The key is made of the number of the run and that of the drop, which
                            // counts from 0 in each life. The third drop of run 1 has the key "1
                            // 2" however often the run is played, so a repeated one can be told
                            // from a new one.
                            GenericEventRuntime.TryRecordPickup(lantern, 1, 0, $"{run} {found}");
                            ShellCollectEventService
                                .Instance.GrantMonsterDropAsync(
                                    1,
                                    ShellCollectEventService.BuildMonsterDropIdempotencyKey($"{run} {found}", 0),
                                    CancellationToken.None
                                )
                                .Watch("a shell");
                            found++;
                        }
                        if (found == InARun)
                        {
                            driver.Server.IsCut = chance.Next(4) == 0;
                            RunSettlement.Begin("death");
                            EmptyRun.ForgetIdentity(save.ActiveRun);
                            // Otherwise the save doesn't know of the end, and the run goes on.
                            driver.FinishSaving();
                            // If the power went while saving, the end may not be on the disk. The
                            // number stays, and the next life plays the same run again.
                            if (!device.HasPower)
                                break;
                            run++;
                            break;
                        }
                        device.Step();
                    }
                    if (chance.Next(2) == 0)
                        device.Cut();
                });
            }
            // Whoever never gets his answer closes the game, too.
            catch (TimeoutException) { }

            // Steps fly, but an answer takes as long as the machine is busy.
            int Waited()
            {
                // This is real time, in contrast to the steps. At 30 ms a call, a count above 15
                // is first met at the sixteenth call, after about half a second.
                Thread.Sleep(30);
                return ++waited;
            }
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    lives,
                    runs,
                    expected = runs * InARun,
                    lanterns,
                    shells,
                }
            )
        );
        // Both must match exactly: fewer means a lost pickup, more means one counted twice.
        return lanterns == runs * InARun && shells == runs * InARun ? 0 : 1;

        void Begin(SaveLoadDataManager save)
        {
            save.ResetRunProgress(saveNow: false, startFloor: 0, keepKarma: false, karmaShopHubZeroRunCurrency: false);
            (save.ActiveRun.runInProgress, save.ActiveRun.runId, save.ActiveRun.runSeed) = (true, $"run {run}", 1);
            (save.Progress.gameMode, save.Progress.currentStage) = (GameModeType.Normal, StageType.Prison);
            save.OpenRunSessionReportBufferIfNeeded("trial");
            // Called last, since it takes no argument and the id and mode of the run must already
            // stand in the save.
            GenericEventRuntime.BeginCurrentRun();
        }
    }
}
