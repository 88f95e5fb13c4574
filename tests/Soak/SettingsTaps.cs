/*
 * Drives the signed-in game through random input in the settings and prints what it found as JSON.
 * Run waits for the camp, sets up an account that may be deleted, and then loops: now and then
 * Trouble worsens the line, Tap makes one move, and after every 25 moves Look heals the line and
 * checks the screen. These local functions share the dice, the list of buttons and the list of
 * findings. Logged errors join the findings at the end, and the exit code is 0 when there are
 * none.
 */
using System.Numerics;
using System.Text.Json;
using Engine;
using OutGame.Auth;

/// <summary>
/// Somebody taps, drags and presses at random in the settings and their pages, while answers are late, refused or never
/// come. Each time he stops, every button must live, no wheel may turn, and the way out must lead back to play.
/// </summary>
static class SettingsTaps
{
    /// <summary>
    /// With 100 taps Look comes four times, at 25, 50, 75 and 100. A run of fewer than 25 gets no
    /// Look and is judged by the logged errors alone.
    /// </summary>
    const int Burst = 25;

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

    [Trial(
        "--settings-taps",
        "taps that often in the settings and their pages over a bad line, and looks for dead buttons, wheels that "
            + "stay, and whether there is a way on"
    )]
    public static int Run(int taps = 100, int seed = 1)
    {
        using GameDriver driver = GameDriver.Start("1.Game", seed, language: "en");
        driver.SignIn();
        GameManager game = driver.Find<GameManager>();
        // Play must be running here, since Look takes the same InGamePlayPauseCheck as its sign
        // that the way out has led back to play.
        driver.StepUntil(
            () =>
                game is { CurrentState: GameManager.GameState.Camp, onTransition: false }
                && !game.InGamePlayPauseCheck(),
            60
        );
        SettingsPopupUI settings = Popups.Get<SettingsPopupUI>();
        RewardTimeZoneQuestions zone = settings.Object.GetInChildren<RewardTimeZoneQuestions>(alsoInactive: true);
        zone.rewardTimeZoneButton.Object.IsOn = true;
        // Who has a login may delete his account. The server has never heard of this one, and refuses.
        IdentityUser user = new("seven", static _ => Task.FromResult<string?>("seven"))
        {
            IsAnonymous = false,
            Email = "warrior@castle.org",
        };
        AuthRuntimeContext.Instance.SetSession(new() { FirebaseUser = user });
        // The ways to other logins lead into a browser.
        Button[] others = [settings.account.accountButton, settings.account.existingAccountLoginButton];
        // Trouble and Tap draw from this one source, so an extra draw in either shifts all later
        // choices of a given seed.
        var dice = new Random(seed);
        var wrong = new List<string>();
        var seen = new SortedDictionary<string, int>(StringComparer.Ordinal);
        var buttons = new List<Button>();
        // Ten findings end the loop early. One Look can add several at once, so the list may still
        // grow past ten.
        for (int done = 1; done <= taps && wrong.Count < 10; done++)
        {
            // Counted before the move, by the popup that is open then. When there is none, the
            // settings are opened again and nothing is counted, so the numbers in seen can add up
            // to less than taps.
            if (driver.Find<UIManager>().CurrentOpenPopup is { } open)
                seen[open.GetType().Name] = seen.GetValueOrDefault(open.GetType().Name) + 1;
            else
                Popups.Open<SettingsPopupUI>();
            // What Trouble sets holds for the moves that follow, until it is called again or Look
            // resets it.
            if (dice.Next(10) == 0)
                Trouble();
            Tap();
            if (done % Burst == 0)
                Look($"tap {done}");
        }
        wrong.AddRange(driver.Log.Errors);
        driver.Log.Errors.Clear();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    taps,
                    seed,
                    seen,
                    wrong,
                }
            )
        );
        return wrong.Count == 0 ? 0 : 1;

        // Cut and refusing are thrown separately, with one chance in four each, so both can hold
        // at once. Half the time there is also a delay of up to three seconds.
        void Trouble()
        {
            (driver.Server.IsCut, driver.Server.IsRefusing, driver.Server.DelaySeconds) = (
                dice.Next(4) == 0,
                dice.Next(4) == 0,
                dice.Next(2) == 0 ? dice.NextDouble() * 3 : 0
            );
            long now = driver.Game.Clock.GetUtcNow().ToUnixTimeMilliseconds();
            // With three dollar signs, three braces enclose a value and fewer are plain JSON: of
            // the five at the end, three close the value and two close the objects.
            // canRequestChange is true two times in three.
            driver.Server.Instead =
                dice.Next(3) == 0
                    ? null
                    : new Dictionary<string, string>
                    {
                        ["accountRewardTimeZoneGet"] =
                            $$$"""{"ok":true,"data":{"ok":true,"current":"Asia/Tokyo","effectiveAt":{{{now}}}"""
                            + $$$""","canRequestChange":{{{(dice.Next(3) > 0 ? "true" : "false")}}}}}""",
                        ["accountRewardTimeZoneRequestChange"] =
                            """{"ok":true,"data":{"ok":true,"current":"Asia/Tokyo","pending":"Etc/UTC"}}""",
                    };
        }

        // Of 20 throws, 13 tap a button of the open popup, 3 a random place, 1 drags sideways, 1
        // presses a key and 2 let up to a second pass. A throw whose condition fails is handed on:
        // without buttons, 0 to 12 tap a place too, and when that place lies on one of the others,
        // the default lets time pass instead.
        void Tap()
        {
            buttons.Clear();
            driver.Find<UIManager>().CurrentOpenPopup?.Object.GetAllInChildren(buttons);
            // The buttons that lead into a browser are kept out twice, here from the list and
            // below from the random places.
            buttons.RemoveAll(others.Contains);
            Vector2 place = new(dice.Next((int)CanvasFit.Width), dice.Next((int)CanvasFit.Height));
            switch (dice.Next(20))
            {
                case < 13 when buttons.Count > 0:
                    driver.Tap(driver.PlaceOf(buttons[dice.Next(buttons.Count)]), 0.02f);
                    break;
                case < 16
                    when !others.Any(other => other.IsActive && other.Object.Get<Box>().AreaOnCanvas.Contains(place)):
                    driver.Tap(place, 0.02f);
                    break; // Buttons lie in one.
                case 16:
                    driver.Drag(place, place + new Vector2(dice.Next(-400, 400), 0), 0.1f);
                    break;
                case 17:
                    driver.Press(_keys[dice.Next(_keys.Length)], 0.02f);
                    break;
                default:
                    driver.Run(dice.NextSingle());
                    break;
            }
        }

        void Look(string when)
        {
            (driver.Server.IsCut, driver.Server.IsRefusing, driver.Server.DelaySeconds, driver.Server.Instead) = (
                false,
                false,
                0,
                null
            );
            // The longest that anybody waits for an answer.
            const int LongestAnswerSeconds = 16;
            // The line is healed before this wait, so calls begun in trouble have time to end.
            // Without it a wheel that is rightly turning would count as a finding.
            driver.Run(LongestAnswerSeconds);
            UIManager popups = driver.Find<UIManager>();
            if (driver.Find<PopupCanvasManager>().loading.loadingPopup.IsActive)
                wrong.Add($"{when}: the wheel turns");
            // Closing one popup may show another, so Escape gets up to five tries, with time after
            // each for the popup to go.
            for (int back = 0; back < 5 && popups.CurrentOpenPopup is not null; back++)
            {
                driver.Press(Key.Escape);
                driver.Run(0.6f);
            }
            if (popups.CurrentOpenPopup is { } stays)
                wrong.Add($"{when}: {stays} doesn't close");
            if (game.InGamePlayPauseCheck())
                wrong.Add($"{when}: play doesn't go on");
            // The buttons are judged while the settings are open, and the next moves start from
            // here. The others stay in the list this time: they aren't tapped, but must be alive
            // too.
            Popups.Open<SettingsPopupUI>();
            driver.Run(0.6f);
            buttons.Clear();
            settings.Object.GetAllInChildren(buttons);
            wrong.AddRange(
                buttons
                    .Where(static button => !button.CanBePressed)
                    .Select(button => $"{when}: {button.Object} is dead")
            );
        }
    }
}
