/*
 * Drives a whole game through many runs, and measures its steps on the way. Play takes each run
 * through GoOut, Fight, GoHome and WalkToGate, and nearly all waiting goes through Until, which
 * asks a condition and calls Step until it holds. Those conditions also act: they press keys,
 * click buttons and move the bot. Step is where time and memory are added up and the wall clock is
 * moved along. In the end the star seeds in the save are compared with what the server says, and a
 * difference, a stuck run or a logged error gives exit code 1.
 */
using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// A bot plays like somebody who never stops: out of the camp, fight by fight until it falls or has won, through the
/// result and out again. Every other run its hero is strong, or nobody would ever see the boss.
/// </summary>
static class Loops
{
    /// <summary>
    /// Limit for a single Until, by the game's own clock. It holds for the ways through the camp
    /// too, not just for rooms.
    /// </summary>
    const double LongestRoomSeconds = 300;

    [Trial("--loops", "lets a bot play runs in a row, from the camp through each result and back")]
    public static int Play(int runs = 4, int seed = 1)
    {
        var chance = new Random(seed);
        var wall = new RestedClock();
        var times = new Spread();
        int clears = 0,
            deaths = 0,
            floors = 0,
            stuck = 0,
            exceptions = 0;
        long bytes = 0,
            steps = 0;
        // Set by GoHome when it presses a confirm button, and read only after the way home has
        // succeeded. A run that gets stuck before its end is counted neither as a clear nor as a
        // death.
        bool hasWon = false;
        Spread homeSeconds = new(),
            gateSeconds = new(),
            campSteps = new(),
            calmBytes = new();
        using GameDriver driver = GameDriver.Start("1.Game", seed: seed, wallClock: wall);
        GameManager game = driver.Find<GameManager>();
        var shopper = new Shopper(driver, chance);
        driver.SignIn();
        Until(() => game is { CurrentState: GameManager.GameState.Camp, onTransition: false }, "the start");
        for (int run = 0; run < runs; run++)
            try
            {
                // As long as it takes until nobody is hungry any more.
                wall.Rest(TimeSpan.FromHours(5));
                // The game is stepped while the answer is under way, instead of blocking this
                // thread that drives it.
                Task<bool> fed = driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
                while (!fed.IsCompleted)
                    Step();
                GoOut();
                // The room phase is awaited as well, because Fight takes the current room at once.
                Until(
                    () =>
                        game is { onTransition: false, CurrentState: GameManager.GameState.InRun }
                        && game.CurrentRoomPhase != GameManager.RoomPhase.None,
                    "the way into the run"
                );
                Fight(isStrong: run % 2 == 0);
                // Taken as soon as Fight returns, so the time spent on the result panel is part of
                // the way home.
                double over = driver.Game.Clock.RealTime;
                Until(GoHome, "the way home");
                homeSeconds.Add(driver.Game.Clock.RealTime - over);
                double woke = driver.Game.Clock.RealTime;
                // This leaves the entry popup open. The next GoOut therefore finds it at once,
                // closes it, and has a hero who already stands at the gate.
                Until(WalkToGate, "the way to the gate");
                gateSeconds.Add(driver.Game.Clock.RealTime - woke);
                if (hasWon)
                    clears++;
                else
                    deaths++;
            }
            catch (TimeoutException problem)
            {
                // Only a timeout is forgiven, and the next run goes on from the lobby. Both flags
                // are cleared first, as a stuck run may have left them set.
                stuck++;
                Console.Error.WriteLine($"run {run}: {problem.Message}");
                game.onTransition = game.onGameStop = false;
                game.RestartRun(CampHub.Lobby);
            }
            finally
            {
                // Runs after a timeout too. The log is emptied each time, or the errors of run 0
                // would be counted again in run 1.
                exceptions += driver.Log.Errors.Count;
                foreach (string error in driver.Log.Errors)
                    Console.Error.WriteLine($"run {run}: {error}");
                driver.Log.Errors.Clear();
                driver.Log.Warnings.Clear();
            }
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        // Must be read before the sync below, which writes the server's count into the same field.
        int earned = save.Server.starSeed;
        // What waits is told, and then the server's own count replaces ours.
        for (
            int pause = 0;
            pause < 600 && DurableOutboundQueue.SnapshotForUid(AuthRuntimeContext.Instance.FirebaseUid).Count > 0;
            pause++
        )
        {
            // 600 pauses of a minute make ten hours on the wall clock at most, while the game
            // itself runs only briefly in each.
            wall.Rest(TimeSpan.FromMinutes(1));
            driver.Run(1);
        }
        Task<bool> counted = driver.Find<UserCurrencyManager>().SyncBalancesAsync(silent: true);
        while (!counted.IsCompleted)
            Step();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    runs,
                    seed,
                    floors,
                    clears,
                    deaths,
                    stuck,
                    exceptions,
                    earned,
                    onServer = save.Server.starSeed,
                    nextStage = save.Server.highestNormalStageCleared + 2,
                    secondsFromResultToCamp = homeSeconds.Most,
                    secondsFromWakingToGate = gateSeconds.Most,
                    campMilliseconds = campSteps.Most,
                    calmCampStepBytes = new { of99In100 = calmBytes.At(0.99), whenSaving = calmBytes.Most },
                    stepMilliseconds = new
                    {
                        median = times.At(0.5),
                        of99In100 = times.At(0.99),
                        most = times.Most,
                    },
                    stepBytes = steps == 0 ? 0 : bytes / steps,
                }
            )
        );
        // Falling is no failure: deaths are reported but do not change the exit code.
        return stuck + exceptions == 0 && save.Server.starSeed == earned ? 0 : 1;

        void Fight(bool isStrong)
        {
            var bot = new Bot(driver, chance);
            while (game.CurrentState == GameManager.GameState.InRun && !IsResultOpen)
            {
                // Held for the whole wait, since leaving is noticed by the current room no longer
                // being this one. The floor is counted on entry, so the one where the hero falls
                // counts too.
                RoomController room = game.CurrentRoom;
                floors++;
                Until(
                    () =>
                    {
                        // Done again at each check, as the hero may not be there yet at the first.
                        // The old modifier is removed by its source before the new one is added,
                        // or they would pile up step by step.
                        if (game.ActivePlayer is { HealthSystem: { } health, AttributeSystem: { } stats } && isStrong)
                        {
                            health.SetCheatImmortal(true);
                            stats.RemoveAllModifiersFromSource(driver);
                            stats.AddModifier(
                                StatType.Attack,
                                new(1000, ModifierType.Percent, driver, StatModifierLayer.Run)
                            );
                        }
                        // Refusing to be revived lets a fall end the run. Other popups are closed
                        // so that they don't hold up play, except the karma choice, which stays
                        // open.
                        if (Popups.Get<ResurrectPopupUI>() is { IsOpen: true } question)
                            driver.Click(question.GiveUpButton);
                        else if (UIManager.Instance.CurrentOpenPopup is { } popup and not KarmaSelectUI)
                            popup.Close();
                        // While play is paused the bot moves only if it is being asked something.
                        if (bot.IsAsked || !game.InGamePlayPauseCheck())
                        {
                            bot.Goal = Stages.Exit(room);
                            bot.Step();
                        }
                        // A new room counts only once it has a phase; until then the wait for the
                        // old one goes on.
                        return IsResultOpen
                            || game.CurrentRoom != room && game.CurrentRoomPhase != GameManager.RoomPhase.None;
                    },
                    $"{room.roomData?.PrefabName} on floor {room.roomData?.floor + 1}"
                );
            }
        }

        // Somebody in a hurry only walks. A camp that has just been left alone for a while is calm.
        void GoOut()
        {
            Until(WalkToGate, "the way to the gate");
            UIManager.Instance.CurrentOpenPopup?.Close();
            driver.Run(3);
            // Steps the game directly and not through Step, so these 240 samples hold the game's
            // allocations alone and stay out of the overall step figures.
            for (int step = 0; step < 240; step++)
            {
                long before = GC.GetAllocatedBytesForCurrentThread();
                driver.Game.Step();
                calmBytes.Add(GC.GetAllocatedBytesForCurrentThread() - before);
            }
            Until(WalkToGate, "the gate");
            driver.Run(0.5f);
            driver.Click(Popups.Get<DungeonEnterPopupUI>().enterButton);
        }

        // A condition for Until that also does the walking. It is true once the entry popup is
        // open, and otherwise does one small thing and returns false to be asked again.
        bool WalkToGate()
        {
            if (UIManager.Instance.CurrentOpenPopup is DungeonEnterPopupUI { IsOpen: true })
                return true;
            // It is no popup of the stack, and waits for its reader.
            if (
                PopupCanvasManager.InstanceOrNone is
                { IsTutorialContentsOpenPopupOpen: true, newContent.closeButton: var read }
            )
            {
                driver.Click(read);
                return false;
            }
            // The shopper has its turn first, even while play is paused; the hero walks on only
            // when it reports true.
            if (!shopper.Step() || game.InGamePlayPauseCheck())
                return false;
            driver.KeyDown(Key.W);
            // W is held for this one step. Until then makes another with the key up, so a try at
            // walking takes two steps.
            Step();
            driver.KeyUp(Key.W);
            return false;
        }

        bool GoHome()
        {
            ResultPanel? result = driver.Find<TransitionCanvasManager>().resultPanel;
            // The panel or its buttons may be missing, and a button may be there but not yet
            // pressable; the pattern passes over all of these, and the next call looks again.
            foreach (Button? confirm in new[] { result?.victoryConfirmButton, result?.defeatConfirmButton })
                if (confirm is { Object.IsActive: true, isPressable: true })
                {
                    hasWon = confirm == result?.victoryConfirmButton;
                    driver.Click(confirm);
                }
            // The camp must also be uncovered, so the time home includes the fading of the
            // transition.
            return game is { CurrentState: GameManager.GameState.Camp, onTransition: false }
                && !driver.Find<TransitionCanvasManager>().IsCovered;
        }

        void Until(Func<bool> happened, string where)
        {
            // The condition is asked before the first step and again before each look at the
            // clock, so something that happens on the very last step still counts. Begun at second
            // 1000, it throws once the clock is past 1300.
            for (double latest = driver.Game.Clock.RealTime + LongestRoomSeconds; !happened(); Step())
                if (driver.Game.Clock.RealTime > latest)
                    throw new TimeoutException(
                        $"no end: {where}, hero on {game.ActivePlayer?.ThisGrid}, "
                            + (
                                game.CurrentRoom is { } room
                                    ? $"cleared={room.IsCleared}, {RoomFights.FoesLeft(room)}"
                                    : "in no room"
                            )
                    );
        }

        void Step()
        {
            // Counts what this thread allocates, not what others do.
            long before = GC.GetAllocatedBytesForCurrentThread();
            double start = WorkTime.Milliseconds;
            driver.Step();
            double taken = WorkTime.Milliseconds - start;
            times.Add(taken);
            // The first camp of a game also compiles it.
            if (homeSeconds.Most > 0 && game.CurrentState == GameManager.GameState.Camp)
                campSteps.Add(taken);
            bytes += GC.GetAllocatedBytesForCurrentThread() - before;
            steps++;
            // Moves the wall clock by as much as one step lasts, so that both clocks keep pace
            // during play.
            wall.Rest(TimeSpan.FromSeconds(Clock.StepSeconds));
        }
    }

    static bool IsResultOpen => TransitionCanvasManager.Instance.IsResultPanelVisible();
}
