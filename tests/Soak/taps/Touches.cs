using System.Numerics;
using Engine;

/// <summary>
/// Touches the screen at random with several fingers, swipes and keys, while popups open, rooms change and heroes are
/// swapped. Now and then all fingers are lifted: then nothing may count as held any more, and the hero must still obey.
/// </summary>
sealed class Touches(int touches, int seed)
{
    const int TouchesBetweenChecks = 50,
        Fingers = 3;
    static readonly Key[] _keys = [Key.W, Key.A, Key.S, Key.D];

    readonly Random _dice = new(seed);
    readonly Findings _wrong = new();
    readonly Dictionary<int, Vector2> _down = [];
    readonly HashSet<Key> _held = [];
    GameDriver _driver;
    GameManager _game;
    int _rooms,
        _popups,
        _heroes;

    [Trial(
        "--touches",
        "touches the screen at random, and checks that no direction stays held and the hero still obeys"
    )]
    public static int Run(int touches = 200, int seed = 1) => new Touches(touches, seed).Try();

    int Try()
    {
        using (GameDriver driver = _driver = GameDriver.Start("stage", seed))
        {
            _game = _driver.Find<GameManager>();
            _driver.StepUntil(() => _game.ActivePlayer is not null && !_game.InGamePlayPauseCheck(), maxSeconds: 20);
            SwipeInputSettings.Enabled = true;
            for (int done = 1; done <= touches && _wrong.Count <= 20; done++)
            {
                Touch();
                if (done % TouchesBetweenChecks != 0 && done != touches)
                    continue;
                LetGo();
                if (Check() is { } problem)
                    _wrong.Add($"after {done}: {problem}");
            }
        }
        return _wrong.Tell(
            new
            {
                touches,
                seed,
                rooms = _rooms,
                popups = _popups,
                heroes = _heroes,
            }
        );
    }

    void Touch()
    {
        // The hero mustn't die, because that would end the run.
        _game.ActivePlayer?.HealthSystem.ApplyImmortal(float.MaxValue);
        switch (_dice.Next(100))
        {
            case < 82:
                MoveFinger(_dice.Next(1, Fingers + 1));
                break;
            case < 90:
                _driver.Run(_dice.Next(1, 60) / 100f);
                break;
            case < 93:
                Key key = _keys[_dice.Next(_keys.Length)];
                if (_held.Remove(key))
                    _driver.KeyUp(key);
                else
                {
                    _held.Add(key);
                    _driver.KeyDown(key);
                }
                break;
            case < 95:
                _driver.LiftAll();
                _down.Clear();
                _held.Clear();
                _driver.Step();
                break;
            case < 97:
                _driver.Game.Application.SetFocus(!_driver.Game.Application.HasFocus);
                break;
            case < 99:
                _popups++;
                if (_driver.Find<UIManager>().CurrentOpenPopup is { } open)
                    _driver.Find<UIManager>().CloseSpecificPopup(open);
                else
                    Popups.Open<SettingsPopupUI>();
                break;
            default:
                if (!_game.onTransition)
                    ChangeHeroOrRoom();
                break;
        }
    }

    /// <summary>Puts a finger down, moves it or lifts it, if that is possible.</summary>
    void MoveFinger(int finger)
    {
        switch (_dice.Next(82))
        {
            case < 38:
                if (!_down.ContainsKey(finger))
                    _driver.Touch(finger, _down[finger] = Place());
                break;
            case < 58:
                if (_down.ContainsKey(finger))
                    _driver.MoveFinger(
                        finger,
                        _down[finger] += new Vector2(_dice.Next(-250, 251), _dice.Next(-250, 251))
                    );
                break;
            default:
                if (_down.Remove(finger, out Vector2 place))
                    _driver.Lift(finger, place);
                break;
        }
    }

    void ChangeHeroOrRoom()
    {
        if (_dice.Next(3) == 0)
        {
            _heroes++;
            _game.TryChangePlayer(
                _game.currentPlayerType == PlayerType.Mage ? PlayerType.Warrior : PlayerType.Mage,
                -1
            );
            return;
        }
        _rooms++;
        // After the boss there would be a result to read, so another run begins there.
        int next = _driver.Find<SaveLoadDataManager>().CurrentFloorInStage + 1;
        _driver.Press(_driver.Find<StageManager>().IsLastFloor(next) ? Key.Up : Key.N);
    }

    void LetGo()
    {
        foreach ((int held, Vector2 at) in _down)
            _driver.Lift(held, at);
        foreach (Key held in _held)
            _driver.KeyUp(held);
        _down.Clear();
        _held.Clear();
        _driver.Game.Application.SetFocus(true);
    }

    /// <summary>
    /// A place to touch: mostly on the direction pad, otherwise anywhere between the bars at the edges.
    /// </summary>
    Vector2 Place()
    {
        VirtualController pad = _driver.Find<VirtualController>();
        PadKey key = _dice.Next(4) switch
        {
            0 => pad.upButton,
            1 => pad.downButton,
            2 => pad.leftButton,
            _ => pad.rightButton,
        };
        return _dice.Next(3) > 0 && key.IsActive
            ? _driver.PlaceOf(key)
            : new(_dice.Next(40, 1040), _dice.Next(400, 1700));
    }

    void ClosePopups()
    {
        UIManager popups = _driver.Find<UIManager>();
        for (int times = 0; popups.CurrentOpenPopup is { } open && times < 4; times++)
        {
            // The choice of cards can only be closed by choosing.
            if (open is KarmaSelectUI cards)
                _driver.Press(cards.choiceController.CurrentChoice.isSkipChoice ? Key.Right : Key.Enter);
            else
                popups.CloseSpecificPopup(open);
            _driver.Run(1);
        }
        // A blessing that must be put on the board opens it again and again. A new run begins without it.
        if (popups.CurrentOpenPopup is null)
            return;
        _driver.Press(Key.Up);
        popups.ForceCloseAll();
        _driver.Run(2);
    }

    string? Check()
    {
        ClosePopups();
        if (TransitionCanvasManager.InstanceOrNone?.IsResultPanelVisible() == true)
        {
            // The run has ended: leaves the result, and starts another one.
            _driver.Run(6);
            _driver.Press(Key.Enter);
            _driver.Run(6);
            _driver.Press(Key.Up);
        }
        if (!GoesOn())
            return $"play never goes on: {Describe()}";
        _game.CurrentRoom?.KillAllEnemies();
        _game.ActivePlayer?.HealthSystem.RestoreFullHealth();
        _driver.Run(1.5f);
        if (!GoesOn())
            return $"play never goes on after the fight: {Describe()}";
        return Refuses(_driver);
    }

    /// <summary>
    /// Waits until play goes on. The death of a foe may bring a choice of cards, and a boss is shown before the fight.
    /// </summary>
    bool GoesOn()
    {
        const int MostSeconds = 60;
        for (int seconds = 0; seconds < MostSeconds; seconds++)
        {
            ClosePopups();
            if (
                !_game.InGamePlayPauseCheck()
                && !_game.IsBossCinematicActive
                && _game.ActivePlayer is { ThisGrid: not null }
            )
                return true;
            _driver.Run(1);
        }
        return false;
    }

    string Describe() =>
        $"transition {_game.onTransition}, stopped {_game.onGameStop}, popup {_game.onPopupOpen} "
        + $"{_driver.Find<UIManager>().CurrentOpenPopup}, result "
        + $"{TransitionCanvasManager.InstanceOrNone?.IsResultPanelVisible()}, cover "
        + $"{TransitionCanvasManager.InstanceOrNone?.IsCovered}, state {_game.CurrentState}";

    /// <summary>Why the hero doesn't obey, though play goes on and nothing is pressed; null when he does.</summary>
    public static string? Refuses(GameDriver driver)
    {
        GameManager game = driver.Find<GameManager>();
        Player hero = game.ActivePlayer;
        VirtualController pad = driver.Find<VirtualController>();
        if (pad.Held is { } held)
            return $"{held} is still held";
        if (hero.thisController.isCharging)
            return "the hero still charges";
        foreach (Key key in _keys)
        {
            Grid? before = hero.ThisGrid;
            bool acts = false;
            driver.KeyDown(key);
            driver.Run(0.05f);
            driver.KeyUp(key);
            for (int step = 0; step < 60 && !acts; step++)
            {
                driver.Step();
                // An altar opens a popup.
                acts =
                    hero.ThisGrid != before
                    || hero.CurrentState is CharacterState.Moving or CharacterState.Attacking
                    || driver.Find<UIManager>().CurrentOpenPopup is not null;
            }
            driver.Run(0.5f);
            if (acts)
                return null;
        }
        // The last boss has just fallen, and the hero is on his way home.
        if (game.onTransition)
            return null;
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
