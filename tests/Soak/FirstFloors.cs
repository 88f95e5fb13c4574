/*
 * Plays many first floors in a few games and counts those on which the hero ends up unable to go
 * on. Play gives each floor its own random numbers, lets PressAnything run wild, on some floors
 * cuts the power and starts again on the same files, and then has GoOn play sensibly until the
 * hero moves or time runs out. A TimeoutException is how a floor reports itself stuck. Logged
 * errors are gathered by See, which has to be called before a driver is given up, because the log
 * goes with its driver.
 */
using System.Runtime;
using Engine;

/// <summary>
/// Somebody who presses whatever he likes on the first floor: keys, taps, the way out, another window. Then he does
/// what he is told, and the game must still let him: time runs, the HUD is there and the hero moves.
/// </summary>
static class FirstFloors
{
    const int FloorsInAGame = 25,
        FloorsToRestart = 4;
    const float MostWildSeconds = 45;

    /// <summary>
    /// W stands here four times, so a random pick gives it in four of nine cases.
    /// </summary>
    static readonly Key[] _keys = [Key.W, Key.W, Key.W, Key.W, Key.A, Key.S, Key.D, Key.Space, Key.Escape];

    [Trial(
        "--first-floors",
        "presses anything on so many first floors, cuts the power on some, and looks whether the hero can go on"
    )]
    public static int Play(int floors = 3, int seed = 1)
    {
        int skipped = 0,
            left = 0,
            stuck = 0,
            exceptions = 0,
            restarts = 0,
            done = 0;
        var times = new Spread();
        for (int game = 0; done < floors; game++)
        {
            var files = new ForgetfulFiles();
            GameDriver driver = Start(files, seed + game);
            // A game and its files serve up to 25 floors: if 60 are wanted, three games play 25,
            // 25 and 10. Both counters rise together, and done also numbers the floors in the
            // output.
            for (int floor = 0; floor < FloorsInAGame && done < floors; floor++, done++)
            {
                // The start value depends on seed and floor alone: seed 1 gives floor 3 the value
                // 100003, whatever earlier floors have drawn.
                var chance = new Random(seed * 100_000 + done);
                if (floor > 0)
                    BeginAnew(driver);
                // BeginAnew stands outside, so a TimeoutException from it ends the trial, while
                // one from in here costs only this floor.
                try
                {
                    PressAnything(driver, chance, times);
                    if (chance.Next(FloorsToRestart) == 0)
                    {
                        // The errors of this driver are taken now, since the variable soon holds
                        // another one. What is logged while the power fails isn't counted.
                        See(driver, done);
                        // What a closing game would still write is lost.
                        files.CallsLeft = 1;
                        try
                        {
                            driver.Dispose();
                        }
                        catch (InvalidOperationException) { } // The power is gone, and it says so.
                        files.Restart(chance);
                        driver = Start(files, seed + game);
                        restarts++;
                        PressAnything(driver, chance, times);
                    }
                    GoOn(driver);
                }
                catch (TimeoutException problem)
                {
                    stuck++;
                    Console.Error.WriteLine($"floor {done}: {problem.Message}");
                }
                // A stuck floor is sorted here too, so it can count as skipped or left besides.
                GameManager play = driver.Find<GameManager>();
                if (play.CurrentState == GameManager.GameState.Camp)
                    skipped++;
                else if (play.CurrentRoom?.roomData?.floor > 0)
                    left++;
                See(driver, done);
            }
            driver.Dispose();
        }
        Trials.Tell(
            new
            {
                floors,
                seed,
                restarts,
                skipped,
                left,
                stuck,
                exceptions,
                stepMilliseconds = new
                {
                    median = times.At(0.5),
                    of99In100 = times.At(0.99),
                    most = times.Most,
                },
            }
        );
        return stuck + exceptions == 0 ? 0 : 1;

        void See(GameDriver driver, int floor)
        {
            exceptions += driver.Log.Errors.Count;
            foreach (string error in driver.Log.Errors)
                Console.Error.WriteLine($"floor {floor}: {error}");
            // Cleared once counted, so that the next look at the same driver doesn't count an
            // error twice.
            driver.Log.Errors.Clear();
            driver.Log.Warnings.Clear();
        }
    }

    static GameDriver Start(ForgetfulFiles files, int seed) =>
        GameDriver.Start("1.Game", seed: seed, files: files, teaches: true);

    static void BeginAnew(GameDriver driver)
    {
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        GameManager play = driver.Find<GameManager>();
        // The lessons begin again in the running game, so what the last floor left open has to go
        // first: the cover, then the popups. Both flags are cleared before Begin gets the save.
        driver.StepUntil(() => !play.onTransition && !driver.Find<TransitionCanvasManager>().IsCovered, 20);
        UIManager.Instance.ForceCloseAll();
        driver.Run(0.5f);
        save.Server.tutorialDone = save.Server.karmaTutorialDone = false;
        play.FirstLessons.Begin(save);
        // A game that starts does this behind its own cover.
        driver.Run(0.1f);
    }

    static void PressAnything(GameDriver driver, Random chance, Spread times)
    {
        TransitionCanvasManager covers = driver.Find<TransitionCanvasManager>();
        double wild = driver.Game.Clock.RealTime + chance.NextDouble() * MostWildSeconds;
        while (driver.Game.Clock.RealTime < wild)
        {
            Step();
            // One draw a round decides, and the limits are cumulative: a key in 2 of 100 rounds, a
            // tap in 1.5. At 0.0351 the skip button is clicked if it is in reach; if not, the draw
            // falls through to the next branch and feeds AllUp.
            double luck = chance.NextDouble();
            if (luck < 0.02)
                driver.Press(_keys[chance.Next(_keys.Length)], (float)chance.NextDouble() * 0.8f);
            else if (luck < 0.035)
                driver.Tap(new(chance.Next(1080), chance.Next(1920)));
            else if (
                luck < 0.0352
                && driver.Game.Scenes.Find<TutorialSkipFloatingUI>() is { skipButton.IsInReach: true } skip
            )
                driver.Click(skip.skipButton);
            else if (luck < 0.036)
                driver.Input.Feed(
                    new InputEvent
                    {
                        Kind = InputKind.AllUp,
                        Time = (driver.Game.Clock.Step + 0.5) / Clock.StepsPerSecond,
                    }
                );
        }

        void Step()
        {
            // The runtime counts the methods compiled on this thread. If the count has grown
            // during the step, its time is dropped, as is that of a step that ends under a cover.
            long compiled = JitInfo.GetCompiledMethodCount(currentThread: true);
            double start = WorkTime.Milliseconds;
            driver.Step();
            // What players get was compiled before.
            if (!covers.IsCovered && compiled == JitInfo.GetCompiledMethodCount(currentThread: true))
                times.Add(WorkTime.Milliseconds - start);
        }
    }

    static void GoOn(GameDriver driver)
    {
        GameManager play = driver.Find<GameManager>();
        TutorialManager lessons = driver.Find<TutorialManager>();
        FixedCanvasManager hud = driver.Find<FixedCanvasManager>();
        TransitionCanvasManager covers = driver.Find<TransitionCanvasManager>();
        // Choose returns nothing but false: it stands here for its clicks, made at each check
        // while the opening plays, and the wait ends when the opening does.
        driver.StepUntil(() => !covers.IsFirstRunOpeningPlaying || Choose(), 60);
        while (UIManager.Instance is { CurrentOpenPopup: { } popup })
        {
            popup.Close();
            driver.Run(0.5f);
        }
        driver.StepUntil(() => !play.onTransition && !covers.IsCovered, 20);
        // He reads what is said, and presses what he is shown.
        for (double latest = driver.Game.Clock.RealTime + 60; ; Press())
        {
            if (play.CurrentState == GameManager.GameState.Camp)
                return;
            Grid? before = play.ActivePlayer?.ThisGrid;
            // Read before a direction is tried. Scale and alpha must be exactly 1, so slowed time
            // or a half-faded HUD counts as not free.
            bool wasFree =
                !lessons.IsRunningSequence
                && !lessons.HasRoutine
                && driver.Game.Clock.Scale == 1
                && hud.canvasGroup.alpha == 1;
            if (wasFree)
                foreach (Key way in (ReadOnlySpan<Key>)[Key.S, Key.W, Key.A, Key.D])
                {
                    driver.Press(way);
                    driver.Run(0.5f);
                    // One direction that works is enough, as the others may be blocked. If there
                    // is no active player before or after, both sides are null, which counts as
                    // not moved.
                    if (play.onTransition || play.ActivePlayer?.ThisGrid != before)
                        return;
                }
            // Looked at after the attempt, so a hero who is free in the last round still gets his
            // four directions.
            if (driver.Game.Clock.RealTime > latest)
                throw new TimeoutException(
                    $"the hero can't go on: step {lessons.CurrentStep}, practice {lessons.HasRoutine}, time "
                        + $"{driver.Game.Clock.Scale}, HUD {hud.canvasGroup.alpha}, at {before}"
                );
        }

        void Press()
        {
            driver.Run(1.6f);
            driver.Tap(new(540, 900));
            driver.Run(0.5f);
            driver.Press(Key.S);
            driver.Run(0.3f);
            driver.Press(Key.W, 1);
        }

        bool Choose()
        {
            if (covers.FirstCharacterSelectController is not { } choice)
                return false;
            foreach (Button button in (Button[])[choice.advanceButton, choice.warriorButton, choice.yesButton])
                if (button is { IsActive: true, IsInReach: true })
                    driver.Click(button);
            return false;
        }
    }
}
