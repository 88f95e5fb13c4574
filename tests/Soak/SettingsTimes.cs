/*
 * Measures in the camp how long four popups take to open, and then how long each step takes while
 * the music slider is dragged for a minute. PopupTimes does the four openings, given one action
 * that opens and one that closes. The drag is timed here, step by step, into a Spread. The results
 * are printed as JSON, and the exit code tells whether the limits were kept.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// How long the settings and their pages keep the game waiting when they are opened first, and the longest step while a
/// slider is dragged.
/// </summary>
static class SettingsTimes
{
    const int DragSeconds = 60;

    [Trial(
        "--settings-times",
        "measures how long the settings and their pages keep the game waiting when they are opened first, and "
            + "while a slider is dragged for a minute"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        GameManager game = driver.Find<GameManager>();
        driver.StepUntil(
            () =>
                game is { CurrentState: GameManager.GameState.Camp, onTransition: false }
                && !game.InGamePlayPauseCheck(),
            60
        );
        var times = new PopupTimes(driver);
        double settings = times
            .Look(static () => Popups.Open<SettingsPopupUI>(), static () => Popups.Get<SettingsPopupUI>().Close())
            .Milliseconds;
        double controls = times
            .Look(
                static () => Popups.Open<SettingsControlPopup>(),
                static () => Popups.Get<SettingsControlPopup>().Close()
            )
            .Milliseconds;
        double languages = times
            .Look(
                static () => Popups.Open<SettingsLanguagePopup>(),
                static () => Popups.Get<SettingsLanguagePopup>().Close()
            )
            .Milliseconds;
        double question = times
            .Look(
                static () =>
                    Popups.Get<GiveUpPopup>().Open("", "UI_ReturnCamp_Name", "", "UI_ReturnCamp_Info", null, null),
                static () => Popups.Get<GiveUpPopup>().Close()
            )
            .Milliseconds;

        SettingSlider music = Popups.Open<SettingsPopupUI>().music;
        // A second passes before the slider's area is read, so that the work of opening doesn't
        // fall into the drag.
        driver.Run(1);
        Area line = music.slider.Object.Get<Box>().AreaOnCanvas;
        // Finger 1 stays down for the whole drag: the moves and the final lift must name the same
        // one. Touching and lifting aren't timed.
        driver.Touch(1, line.Middle);
        var steps = new Spread();
        var seen = new SpriteList();
        for (int step = 0; step < DragSeconds * Clock.StepsPerSecond; step++)
        {
            // The time covers the finger's move and the picture after it. At step 0 the sine is 0
            // and the finger is in the middle; after a quarter of a second it is 1 and the finger
            // is half the line's width to the right, after three quarters as far to the left.
            double start = WorkTime.Milliseconds;
            // To the end and back in a second.
            driver.MoveFinger(
                1,
                line.Middle
                    + new System.Numerics.Vector2(
                        MathF.Sin(step * MathF.Tau / Clock.StepsPerSecond) * line.Size.X / 2,
                        0
                    )
            );
            // Emptied before each picture, or the list would gather the sprites of the whole
            // minute and its growth would be measured too.
            seen.Clear();
            driver.Game.Screens.Draw(seen);
            steps.Add(WorkTime.Milliseconds - start);
        }
        driver.Lift(1, line.Middle);
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    settings,
                    controls,
                    languages,
                    question,
                    dragMilliseconds = new
                    {
                        median = steps.At(0.5),
                        of99In100 = steps.At(0.99),
                        most = steps.Most,
                    },
                }
            )
        );
        // The slowest opening must stay under 30 milliseconds and the slowest step under 16. One
        // step of 16 fails the trial however low the median is, since median and 99th percentile
        // are only printed.
        return Math.Max(Math.Max(settings, controls), Math.Max(languages, question)) < 30 && steps.Most < 16 ? 0 : 1;
    }
}
