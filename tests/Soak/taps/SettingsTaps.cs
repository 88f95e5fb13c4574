/*
 * Soaks the settings popup with random input over a line that changes at random. Try signs in
 * through ComeHome, then repeats Tap, now and then calling Trouble to set the server's faults
 * anew. At intervals and after the last tap, Look heals the line, waits, closes what is open and
 * checks waiting sign, pause and buttons. Findings gather in _wrong together with the logged
 * errors, and one entry is enough for exit code 1.
 */
using System.Numerics;
using Engine;
using OutGame.Auth;

/// <summary>
/// A player taps, drags and presses at random in the settings and their pages, while answers are late, refused or lost.
/// Whenever he stops, every button must work, no waiting sign may be left, and he must get back to play.
/// </summary>
sealed class SettingsTaps(int taps, int seed)
{
    /// <summary>
    /// With 60 taps the looks come after 25, 50 and 60, since the last tap is followed by one too.
    /// </summary>
    const int TapsBetweenLooks = 25;

    static readonly Key[] _keys =
    [
        Key.Escape,
        Key.Up,
        Key.Down,
        Key.Left,
        Key.Right,
        Key.Enter,
        Key.ControllerSouth,
        Key.ControllerEast,
    ];

    readonly Random _dice = new(seed);
    readonly List<string> _wrong = [];
    /// <summary>
    /// Shared by Tap and Look to save new lists; both must clear it before filling it.
    /// </summary>
    readonly List<Button> _buttons = [];
    GameDriver _driver;
    GameManager _game;
    SettingsPopupUI _settings;
    Button[] _others;

    [Trial(
        "--settings-taps",
        "taps that often in the settings and their pages over a bad line, and checks that all buttons work, "
            + "no waiting sign stays and play goes on"
    )]
    public static int Run(int taps = 100, int seed = 1) => new SettingsTaps(taps, seed).Try();

    int Try()
    {
        using GameDriver driver = _driver = GameDriver.Start("1.Game", seed, language: "en");
        ComeHome();
        var seen = new Tally();
        // Counts from 1, so that the remainder is 0 after a full 25 taps. During the loop only
        // Look adds findings, so an early end at ten comes right after a look.
        for (int done = 1; done <= taps && _wrong.Count < 10; done++)
        {
            // What is open is tallied by type, which shows how far the taps got. With nothing
            // open, the settings are opened again, so that taps don't go to the bare camp.
            if (_driver.Find<UIManager>().CurrentOpenPopup is { } open)
                seen.Add(open.GetType().Name);
            else
                Popups.Open<SettingsPopupUI>();
            if (_dice.Next(10) == 0)
                Trouble();
            Tap();
            if (done % TapsBetweenLooks == 0 || done == taps)
                Look($"tap {done}");
        }
        _wrong.AddRange(_driver.Log.Errors);
        _driver.Log.Errors.Clear();
        Trials.Tell(
            new
            {
                taps,
                seed,
                seen,
                wrong = _wrong,
            }
        );
        return _wrong.Count == 0 ? 0 : 1;
    }

    /// <summary>Waits in the camp, and makes all pages of the settings reachable.</summary>
    void ComeHome()
    {
        _driver.SignIn();
        _game = _driver.Find<GameManager>();
        _driver.StepUntil(() => Whereabouts.IsInCamp && !_game.InGamePlayPauseCheck(), 60);
        _settings = Popups.Get<SettingsPopupUI>();
        // The questions may lie on a page that isn't shown yet, so inactive children are searched
        // as well.
        RewardTimeZoneQuestions zone = _settings.Object.GetInChildren<RewardTimeZoneQuestions>(alsoInactive: true);
        zone.rewardTimeZoneButton.Object.IsOn = true;
        // A player with a login may delete his account. The server has never heard of this one, and refuses.
        IdentityUser user = new("seven", static _ => Task.FromResult<string?>("seven"))
        {
            IsAnonymous = false,
            Email = "warrior@castle.org",
        };
        AuthRuntimeContext.Instance.SetSession(new() { FirebaseUser = user });
        // Buttons for other logins open a browser, so the trial never presses them.
        _others = [_settings.account.accountButton, _settings.account.existingAccountLoginButton];
    }

    /// <summary>
    /// Draws all faults anew, so a call can also lift earlier ones. They then hold until the next
    /// call or the next Look. Cut and refusing have one chance in four each, and half the time
    /// answers come up to 3 seconds late.
    /// </summary>
    void Trouble()
    {
        _driver.Server.IsCut = _dice.Next(4) == 0;
        _driver.Server.IsRefusing = _dice.Next(4) == 0;
        _driver.Server.DelaySeconds = _dice.Next(2) == 0 ? _dice.NextDouble() * 3 : 0;
        // Taken from the game's clock, so that the time in the prepared answer fits the game's own
        // present.
        long now = _driver.Game.Clock.GetUtcNow().ToUnixTimeMilliseconds();
        // Two times in three these two calls get a prepared answer. With three dollar signs only
        // triple braces insert a value, so the single and double braces of the JSON stand as they
        // are.
        _driver.Server.Instead =
            _dice.Next(3) == 0
                ? null
                : new Dictionary<string, string>
                {
                    ["accountRewardTimeZoneGet"] =
                        $$$"""{"ok":true,"data":{"ok":true,"current":"Asia/Tokyo","effectiveAt":{{{now}}}"""
                        + $$$""","canRequestChange":{{{(_dice.Next(3) > 0 ? "true" : "false")}}}}}""",
                    ["accountRewardTimeZoneRequestChange"] =
                        """{"ok":true,"data":{"ok":true,"current":"Asia/Tokyo","pending":"Etc/UTC"}}""",
                };
    }

    void Tap()
    {
        _buttons.Clear();
        _driver.Find<UIManager>().CurrentOpenPopup?.Object.GetAllInChildren(_buttons);
        // Must follow the filling of the list, as it takes out the buttons that open a browser.
        _buttons.RemoveAll(_others.Contains);
        Vector2 place = new(_dice.Next((int)CanvasFit.Width), _dice.Next((int)CanvasFit.Height));
        // Cases are tried from the top. A 5 taps a button, but with no buttons it falls to the
        // second case and taps a random place. If that place lies on one of the excluded buttons,
        // the default case only lets time pass.
        switch (_dice.Next(20))
        {
            case < 13 when _buttons.Count > 0:
                _driver.Tap(_driver.PlaceOf(_buttons[_dice.Next(_buttons.Count)]), 0.02f);
                break;
            case < 16
                when !_others.Any(other => other.IsActive && other.Object.Get<Box>().AreaOnCanvas.Contains(place)):
                _driver.Tap(place, 0.02f);
                break;
            case 16:
                // Sideways only, by up to 400 in either direction.
                _driver.Drag(place, place + new Vector2(_dice.Next(-400, 400), 0), 0.1f);
                break;
            case 17:
                _driver.Press(_keys[_dice.Next(_keys.Length)], 0.02f);
                break;
            default:
                _driver.Run(_dice.NextSingle());
                break;
        }
    }

    void Look(string when)
    {
        // The line is healed before the wait, so that whatever is still stuck afterwards can't be
        // blamed on a fault that goes on.
        _driver.Server.IsCut = false;
        _driver.Server.IsRefusing = false;
        _driver.Server.DelaySeconds = 0;
        _driver.Server.Instead = null;
        // No answer is awaited for longer than this.
        const int LongestAnswerSeconds = 16;
        _driver.Run(LongestAnswerSeconds);
        UIManager popups = _driver.Find<UIManager>();
        if (_driver.Find<PopupCanvasManager>().loading.loadingPopup.IsActive)
            _wrong.Add($"{when}: the wheel turns");
        // Pages may lie on top of each other, so there are up to five presses, each with 0.6
        // seconds for closing. Five without success are a finding rather than an endless loop.
        for (int back = 0; back < 5 && popups.CurrentOpenPopup is not null; back++)
        {
            _driver.Press(Key.Escape);
            _driver.Run(0.6f);
        }
        if (popups.CurrentOpenPopup is { } stays)
            _wrong.Add($"{when}: {stays} doesn't close");
        if (_game.InGamePlayPauseCheck())
            _wrong.Add($"{when}: play doesn't go on");
        // Opened afresh, so that the buttons are judged after the troubles are over. The popup
        // stays open for the taps that follow.
        Popups.Open<SettingsPopupUI>();
        _driver.Run(0.6f);
        _buttons.Clear();
        _settings.Object.GetAllInChildren(_buttons);
        _wrong.AddRange(
            _buttons.Where(static button => !button.CanBePressed).Select(button => $"{when}: {button.Object} is dead")
        );
    }
}
