/*
 * Drives the game with a seeded stream of random touches, keys, focus changes, popups, hero swaps
 * and room changes, and reports when the hero stops obeying. Run records what is pressed in down
 * and keys, and an action must update that record together with the game, because the end of a
 * burst releases exactly what stands there. Then Check clears away popups and a finished run,
 * waits with GoesOn until play continues, empties the room and lets Refuses try the direction
 * keys. The problems that Check returns are collected, and their number decides the exit code.
 */
using System.Numerics;
using System.Text.Json;
using Engine;

/// <summary>
/// Touches at random, with several fingers, swipes and keys, while popups open, rooms change and heroes are swapped.
/// Now and then all fingers are lifted: then nothing may be held any more, and the hero must still obey.
/// </summary>
static class Touches
{
    /// <summary>
    /// After each fiftieth action everything is released and the hero is checked, so the default of
    /// 200 touches gives four checks.
    /// </summary>
    const int Burst = 50,
        Fingers = 3;
    /// <summary>
    /// These serve twice: Run toggles them at random, and Refuses presses them one after another to
    /// see whether the hero reacts.
    /// </summary>
    static readonly Key[] _keys = [Key.W, Key.A, Key.S, Key.D];

    [Trial("--touches", "touches the screen at random, and looks whether a direction is still held or the hero locked")]
    public static int Run(int touches = 200, int seed = 1)
    {
        var wrong = new List<string>();
        int rooms = 0,
            popups = 0,
            heroes = 0;
        // All choices come from this one seeded source, so an added or removed draw changes
        // everything that follows for the same seed.
        var dice = new Random(seed);
        using (GameDriver driver = GameDriver.Start("stage", seed))
        {
            GameManager game = driver.Find<GameManager>();
            driver.StepUntil(() => game.ActivePlayer is not null && !game.InGamePlayPauseCheck(), maxSeconds: 20);
            SwipeInputSettings.Enabled = true;
            // The fingers that are down, each with its last place. Moves add to that place and
            // lifts need it.
            var down = new Dictionary<int, Vector2>();
            var keys = new HashSet<Key>();
            for (int done = 0; done < touches; done++)
            {
                // Nobody is to fall: that would end the run.
                game.ActivePlayer?.HealthSystem?.ApplyImmortal(float.MaxValue);
                int finger = dice.Next(1, Fingers + 1);
                // The bounds add up to percentages: 38 touch, 20 move, 24 lift, 8 let time pass, 3
                // toggle a key, 2 release everything, 2 change focus, 2 a popup, and the last one
                // a hero or room.
                switch (dice.Next(100))
                {
                    case < 38:
                        // A finger that is already down isn't put down again. The roll then does
                        // nothing, but still counts as a touch.
                        if (!down.ContainsKey(finger))
                            driver.Touch(finger, down[finger] = Place(driver, dice));
                        break;
                    case < 58:
                        if (down.ContainsKey(finger))
                            driver.MoveFinger(
                                finger,
                                down[finger] += new Vector2(dice.Next(-250, 251), dice.Next(-250, 251))
                            );
                        break;
                    case < 82:
                        // Remove hands back the last place, so the finger is lifted where it was
                        // last moved to.
                        if (down.Remove(finger, out Vector2 place))
                            driver.Lift(finger, place);
                        break;
                    case < 90:
                        driver.Run(dice.Next(1, 60) / 100f);
                        break;
                    case < 93:
                        // A held key is released and a free one is pressed, so the set stays equal
                        // to what the game was told.
                        Key key = _keys[dice.Next(_keys.Length)];
                        if (keys.Remove(key))
                            driver.KeyUp(key);
                        else if (keys.Add(key))
                            driver.KeyDown(key);
                        break;
                    case < 95:
                        // The game is told that everything is up, so both records are emptied too.
                        // Otherwise later rolls would move or lift fingers that the game no longer
                        // knows.
                        driver.Input.Feed(new() { Kind = InputKind.AllUp, Time = driver.Game.Clock.RealTime });
                        down.Clear();
                        keys.Clear();
                        driver.Step();
                        break;
                    case < 97:
                        // Focus may stay away for many actions. It is given back before the check,
                        // which needs a game that listens.
                        driver.Game.Application.SetFocus(!driver.Game.Application.HasFocus);
                        break;
                    case < 99:
                        popups++;
                        if (driver.Find<UIManager>().CurrentOpenPopup is { } open)
                            driver.Find<UIManager>().CloseSpecificPopup(open);
                        else
                            Popups.Open<SettingsPopupUI>();
                        break;
                    default:
                        // While a room is changing, neither hero nor room is touched. This leaves
                        // the switch but not the loop, so a burst that ends here is still checked.
                        if (game.onTransition)
                            break;
                        // One time in three the hero is swapped, otherwise the room is left.
                        if (dice.Next(3) == 0)
                        {
                            heroes++;
                            game.TryChangePlayer(
                                game.currentPlayerType == PlayerType.Mage ? PlayerType.Warrior : PlayerType.Mage,
                                -1
                            );
                        }
                        else
                        {
                            // Counts key presses, whether or not a new room follows.
                            rooms++;
                            // Behind the boss somebody would have to read the result.
                            SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
                            driver.Press(
                                driver.Find<StageManager>().IsLastFloor(save.CurrentFloorInStage + 1) ? Key.Up : Key.N
                            );
                        }
                        break;
                }
                // With done at 49 the remainder is 0 and the check runs. The other actions go
                // straight on to the next.
                if ((done + 1) % Burst != 0)
                    continue;
                // The records are emptied after both loops, since a collection mustn't change
                // while it is walked through.
                foreach ((int held, Vector2 at) in down)
                    driver.Lift(held, at);
                foreach (Key held in keys)
                    driver.KeyUp(held);
                down.Clear();
                keys.Clear();
                driver.Game.Application.SetFocus(true);
                if (Check(driver, game) is { } problem)
                    wrong.Add($"after {done + 1}: {problem}");
                // The twenty-first problem ends the trial early; the figures are still written.
                if (wrong.Count > 20)
                    break;
            }
        }
        // Problems go to the error stream, so that standard output holds just the line of JSON.
        foreach (string problem in wrong)
            Console.Error.WriteLine(problem);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    touches,
                    seed,
                    rooms,
                    popups,
                    heroes,
                    wrong = wrong.Count,
                }
            )
        );
        return wrong.Count == 0 ? 0 : 1;
    }

    /// <summary>Mostly on the pad, else anywhere.</summary>
    static Vector2 Place(GameDriver driver, Random dice)
    {
        VirtualController pad = driver.Find<VirtualController>();
        PadKey key = dice.Next(4) switch
        {
            0 => pad.upButton,
            1 => pad.downButton,
            2 => pad.leftButton,
            _ => pad.rightButton,
        };
        // Two times in three the chosen button is hit, provided that it is active. Otherwise the
        // place is random, with x from 40 to 1039 and y from 400 to 1699.
        return dice.Next(3) > 0 && key.IsActive ? driver.PlaceOf(key) : new(dice.Next(40, 1040), dice.Next(400, 1700));
    }

    static void ClosePopups(GameDriver driver)
    {
        UIManager popups = driver.Find<UIManager>();
        // One popup may open another, so up to four turns are made, with a second after each for
        // the game to react.
        for (int times = 0; popups.CurrentOpenPopup is { } open && times < 4; times++)
        {
            // Nobody is let off without a card.
            if (open is KarmaSelectUI cards)
                driver.Press(cards.choiceController.CurrentChoice.isSkipChoice ? Key.Right : Key.Enter);
            else
                popups.CloseSpecificPopup(open);
            driver.Run(1);
        }
        // A blessing that must be laid on the board asks again and again. Another run has none.
        if (popups.CurrentOpenPopup is null)
            return;
        driver.Press(Key.Up);
        popups.ForceCloseAll();
        driver.Run(2);
    }

    static string? Check(GameDriver driver, GameManager game)
    {
        // Popups go first, because an open one would look like a hero who doesn't obey.
        ClosePopups(driver);
        if (TransitionCanvasManager.InstanceOrNone?.IsResultPanelVisible() == true)
        {
            // The run has ended, and somebody must read how.
            driver.Run(6);
            driver.Press(Key.Enter);
            driver.Run(6);
            driver.Press(Key.Up);
        }
        if (!GoesOn(driver, game))
            return $"play never goes on: {Describe(driver, game)}";
        // Foes are removed and the hero is healed, so that a fight can't keep him from answering.
        // The fall of the foes may bring new popups or a transition, hence the second wait.
        game.CurrentRoom?.KillAllEnemies();
        game.ActivePlayer?.HealthSystem?.RestoreFullHealth();
        driver.Run(1.5f);
        if (!GoesOn(driver, game))
            return $"play never goes on after the fight: {Describe(driver, game)}";
        return Refuses(driver, game);
    }

    /// <summary>Whoever falls may bring a choice of cards, and bosses are shown first.</summary>
    static bool GoesOn(GameDriver driver, GameManager game)
    {
        const int MostSeconds = 60;
        // Counts turns of one second. Closing popups takes further time within a turn, so the
        // whole wait may be longer than 60 seconds.
        for (int seconds = 0; seconds < MostSeconds; seconds++)
        {
            ClosePopups(driver);
            if (
                !game.InGamePlayPauseCheck()
                && !game.IsBossCinematicActive
                && game.ActivePlayer is { ThisGrid: not null }
            )
                return true;
            driver.Run(1);
        }
        return false;
    }

    static string Describe(GameDriver driver, GameManager game) =>
        $"transition {game.onTransition}, stopped {game.onGameStop}, popup {game.onPopupOpen} "
        + $"{driver.Find<UIManager>().CurrentOpenPopup}, result "
        + $"{TransitionCanvasManager.InstanceOrNone?.IsResultPanelVisible()}, cover "
        + $"{TransitionCanvasManager.InstanceOrNone?.IsCovered}, state {game.CurrentState}";

    /// <summary>
    /// What keeps the hero from obeying while play goes on and nobody touches anything; null for nothing.
    /// </summary>
    public static string? Refuses(GameDriver driver, GameManager game)
    {
        // The hero must exist here. Check makes sure of that by calling GoesOn first.
        Player hero = game.ActivePlayer;
        VirtualController pad = driver.Find<VirtualController>();
        if (pad.Held is { } held)
            return $"{held} is still held";
        if (hero.thisController?.isCharging == true)
            return "the hero still charges";
        // One key that works is enough. If a wall stands above, W does nothing, but A may still
        // move him and the answer is null.
        foreach (Key key in _keys)
        {
            // Taken before the key goes down, so that a move that is over within the first 0.05
            // seconds is noticed too.
            Grid? before = hero.ThisGrid;
            bool acts = false;
            driver.KeyDown(key);
            driver.Run(0.05f);
            driver.KeyUp(key);
            for (int step = 0; step < 60 && !acts; step++)
            {
                driver.Step();
                // An altar answers with a popup.
                acts =
                    hero.ThisGrid != before
                    || hero.CurrentState is CharacterState.Moving or CharacterState.Attacking
                    || driver.Find<UIManager>().CurrentOpenPopup is not null;
            }
            // Gives a move or strike time to end before the method returns or the next key is
            // tried.
            driver.Run(0.5f);
            if (acts)
                return null;
        }
        // With the last boss the run ended, and the hero is on his way home.
        if (game.onTransition)
            return null;
        // Tells what the four neighbouring cells allow, so that a hero who is walled in can be
        // told from one who is locked. A missing neighbour leaves an empty place in the text.
        string around = string.Join(
            ' ',
            ((Direction[])[Direction.Up, Direction.Down, Direction.Left, Direction.Right]).Select(way =>
                Game.Of<GridRepository>()
                    .GetGridInDirection(hero.ThisGrid, way)
                    ?.CheckTileState(MovementType.Ground)
                    .Result
            )
        );
        return $"the hero at {hero.ThisGrid?.pos} no longer obeys: {hero.CurrentState}, dead {hero.IsDie}, between "
            + $"{around}, behind {driver.Find<UIManager>().CurrentOpenPopup}";
    }
}
