/*
 * Sends the hero out of the camp again and again, ends the run by a road drawn at random, and
 * waits until he is home. Play counts the rounds, Leave picks the road, Until steps the game while
 * GoOn presses what a player would, and Walk proves that the hero can move. They share the driver,
 * the random numbers and the wall clock of Play. A wait that takes too long throws, and Play
 * counts it and restarts in the lobby before the next round. Stuck returns, unintended errors and
 * changed boards make the exit code 1.
 */
using System.Text.Json;
using Engine;
using OutGame.Auth;

/// <summary>
/// Runs end in every way there is, and on the way home steps, listeners, shops and covers fail or come between.
/// Afterwards the hero must stand in the camp and walk, nothing may hold him, and who only went to another mode finds
/// his blessings where he laid them.
/// </summary>
static class Returns
{
    /// <summary>
    /// Limits one call of Until, in seconds of the game's clock, not a whole return: the way out
    /// and the way home each get the full 200.
    /// </summary>
    const double LongestSeconds = 200;

    [Trial(
        "--returns",
        "ends runs in every way there is, disturbs the way home, and looks whether the hero stands in the camp and "
            + "walks"
    )]
    public static int Play(int returns = 5, int seed = 1)
    {
        // Trouble and the blessings draw from this one too, so a seed repeats a whole session, and
        // one more draw anywhere shifts all that come after it.
        var chance = new Random(seed);
        var wall = new RestedClock();
        var wait = new Spread();
        var roads = new SortedDictionary<string, int>(StringComparer.Ordinal);
        int stuck = 0,
            exceptions = 0,
            lost = 0,
            cutShort = 0;
        using GameDriver driver = GameDriver.Start("1.Game", seed: seed, wallClock: wall);
        GameManager game = driver.Find<GameManager>();
        CampArrivalFlowManager queue = driver.Find<CampArrivalFlowManager>();
        TransitionCanvasManager covers = driver.Find<TransitionCanvasManager>();
        var trouble = new Trouble(driver, chance);
        driver.SignIn();
        Until(() => IsHome(), "the start");
        for (int i = 0; i < returns; i++)
        {
            string road = "";
            try
            {
                if (chance.Next(3) == 0)
                    WonBlessing.Lay(driver, chance);
                string board = Board();
                // Set anew in each round, also to null, so that no snapshot of an earlier round
                // stays behind. The board was read just before, and must be the same once the hero
                // is back.
                game.Home.LeftBehind =
                    chance.Next(3) == 0
                        ? driver.Find<SaveLoadDataManager>().CreateHubPreparationSnapshot(includeBlessings: true)
                        : null;
                bool comesBack = game.Home.LeftBehind is not null;
                // As long as it takes until nobody is hungry any more.
                wall.Rest(TimeSpan.FromHours(12));
                Task<bool> fed = driver.Find<UserCurrencyManager>().RefreshSatietyFromCloudAsync(showLoading: false);
                Until(() => fed.IsCompleted, "the meal");
                game.OnStageClear();
                Until(() => game is { CurrentState: GameManager.GameState.InRun, onTransition: false }, "the way out");
                // Blessings laid during the run make its board differ from the one left behind, so
                // a return that forgets to restore it shows up.
                if (chance.Next(2) == 0)
                    WonBlessing.Lay(driver, chance);
                trouble.Begin();
                road = Leave(mustBeStraight: comesBack);
                double start = driver.Game.Clock.RealTime;
                // One return in four only waits for the lobby, not for the queue, the hold or the
                // pause, and the next round sets out into what is left of them. It skips the board
                // and the walk, but finally still counts its road and errors.
                if (chance.Next(4) == 0)
                {
                    // Off again before all was shown.
                    Until(() => IsInLobby() && !game.onTransition, road);
                    trouble.End();
                    cutShort++;
                    continue;
                }
                Until(IsHome, road);
                trouble.End();
                wait.Add(driver.Game.Clock.RealTime - start);
                if (comesBack && Board() != board)
                {
                    lost++;
                    Console.Error.WriteLine($"return {i}, {road}: {board} became {Board()}");
                }
                Walk();
            }
            catch (TimeoutException problem)
            {
                // Both a wait without end and a hero who doesn't walk land here. Popups and the
                // two flags are cleared by hand before the restart, since they may be what blocked
                // the way. If even the new start times out, the exception leaves Play and ends the
                // trial.
                stuck++;
                Console.Error.WriteLine($"return {i}: {problem.Message}");
                trouble.End();
                UIManager.Instance.ForceCloseAll();
                game.onTransition = game.onGameStop = false;
                game.RestartRun(CampHub.Lobby);
                Until(IsHome, "a new start");
            }
            finally
            {
                // The road is still empty when the way out got stuck, so such rounds are counted
                // under an empty name.
                roads[road] = roads.GetValueOrDefault(road) + 1;
                // Errors made on purpose go first, so that the count holds only the others.
                // Clearing the log afterwards keeps them out of the next round; what was logged
                // during the start counts for the first.
                driver.Log.Errors.RemoveAll(Trouble.IsOnPurpose);
                exceptions += driver.Log.Errors.Count;
                foreach (string error in driver.Log.Errors)
                    Console.Error.WriteLine($"return {i}, {road}: {error}");
                driver.Log.Errors.Clear();
                driver.Log.Warnings.Clear();
            }
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    returns,
                    seed,
                    stuck,
                    exceptions,
                    boardsLost = lost,
                    cutShort,
                    troubles = trouble.Made,
                    roads,
                    secondsToCamp = new { median = wait.At(0.5), most = wait.Most },
                }
            )
        );
        return stuck + exceptions + lost == 0 ? 0 : 1;

        // The patterns fail on a missing room or hero instead of throwing, so this can be asked in
        // the middle of a transition.
        bool IsInLobby() =>
            game
                is {
                    CurrentState: GameManager.GameState.Camp,
                    CurrentRoom.roomData.roomType: RoomType.Lobby,
                    ActivePlayer.ThisGrid: not null
                }
            && !covers.IsCovered;
        // Stricter than the lobby alone: the arrival must have told all it had queued, and neither
        // a hold nor a pause may keep the hero from walking.
        bool IsHome() => IsInLobby() && queue.IsIdle && !game.Arrival.Hold.IsHeld && !game.InGamePlayPauseCheck();

        string Leave(bool mustBeStraight)
        {
            // A return from another mode takes the default without drawing a number. Otherwise 1,
            // 2 and 3 give up, win or miss a room, and 0 goes straight home, a quarter each.
            switch (mustBeStraight ? 0 : chance.Next(4))
            {
                case 1:
                    game.RunEnd.GiveUp();
                    return "given up";
                case 2:
                    game.RunEnd.Win();
                    return "won";
                case 3:
                    game.RoomFailure.Abort(0, 1, null, "on purpose");
                    return "room missing";
                default:
                    game.ReturnToCamp(
                        mustBeStraight,
                        chance.Next(2) == 0,
                        chance.Next(2) == 0 ? trouble.MayFail : null,
                        restoreEventModePopup: chance.Next(2) == 0
                    );
                    // Now and then a second return is asked for right behind the first, which must
                    // not leave the hero stuck either.
                    if (chance.Next(4) == 0)
                        game.ReturnToCamp(false, true);
                    return mustBeStraight ? "from another mode" : "straight";
            }
        }

        void Until(Func<bool> happened, string where)
        {
            // The condition is asked before the time limit and before a step, so what is already
            // true costs no step, and what comes true with the last step still counts.
            for (double latest = driver.Game.Clock.RealTime + LongestSeconds; !happened(); )
            {
                if (driver.Game.Clock.RealTime > latest)
                    throw new TimeoutException(
                        $"no end: {where}, {game.CurrentState} in {game.CurrentRoom?.roomData?.roomType}, hero on "
                            + $"{game.ActivePlayer?.ThisGrid}, covered={covers.IsCovered}, idle={queue.IsIdle}, "
                            + $"held={game.Arrival.Hold.IsHeld}, transition={game.onTransition}, "
                            + $"stopped={game.onGameStop}, popup="
                            + $"{UIManager.Instance.CurrentOpenPopup?.Object.Name}"
                    );
                trouble.Step();
                GoOn();
                driver.Step();
                // This clock follows no game here, so it is moved by hand, as far as one step
                // goes. Without that, time on the wall would stand still during the waits.
                wall.Rest(TimeSpan.FromSeconds(Clock.StepSeconds));
            }
        }

        // As a player does it who only wants to go again.
        void GoOn()
        {
            foreach (
                Button? confirm in new[]
                {
                    covers.resultPanel?.victoryConfirmButton,
                    covers.resultPanel?.defeatConfirmButton,
                    covers.resultPanel?.borderBlockadeConfirmButton,
                }
            )
                if (confirm is { Object.IsActive: true, isPressable: true })
                    confirm.Press();
            // A popup is closed with a chance of 1 in 60 per step, so it stays open for about 60
            // steps on average and can get in the way of the return.
            if (UIManager.Instance is { IsTransitioning: false, CurrentOpenPopup: { } popup } && chance.Next(60) == 0)
            {
                if (popup is ResurrectPopupUI question)
                    question.GiveUpButton.Press();
                else
                    popup.Close();
            }
            // What has just opened in the camp is told on a screen of its own.
            if (
                PopupCanvasManager.InstanceOrNone is { IsTutorialContentsOpenPopupOpen: true } hub
                && chance.Next(60) == 0
            )
                hub.CloseTutorialContentsOpenPopup();
            // This room counts as camp but not as lobby, so IsHome would wait in it until the time
            // is up if nobody moved on.
            if (
                game is { CurrentState: GameManager.GameState.Camp, CurrentRoom.roomData.roomType: RoomType.KarmaShop }
                && !game.InGamePlayPauseCheck()
            )
                game.MoveToNextFloor();
        }

        void Walk()
        {
            // Compared with the grid after each of the four directions, since a wall may block
            // some of them. One change is enough; if none comes, the exception counts the return
            // as stuck.
            Grid? from = game.ActivePlayer?.ThisGrid;
            foreach (Key way in new[] { Key.W, Key.A, Key.S, Key.D })
            {
                // The last trouble may still be on its way.
                Until(IsHome, "the first step");
                driver.Press(way, 0.1f);
                driver.Run(0.4f);
                if (game.ActivePlayer?.ThisGrid != from)
                    return;
            }
            throw new TimeoutException(
                $"the hero doesn't walk from {from}: popup={UIManager.Instance.CurrentOpenPopup?.Object.Name}, "
                    + $"paused={game.InGamePlayPauseCheck()}"
            );
        }

        // Writes the item IDs in the order of the cells, with 0 for an empty one: 7, nothing and 3
        // become "7 0 3". The same blessings on other cells therefore count as a changed board.
        string Board() =>
            string.Join(
                ' ',
                driver
                    .Find<BingoManager>()
                    .GetCurrentBoardState()
                    .Cast<BlessInstance?>()
                    .Select(one => one?.BaseData.itemID ?? 0)
            );
    }
}
