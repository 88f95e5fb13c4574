using System.Numerics;
using Engine;
using Xunit;

public sealed class ControlSettingsTests
{
    [Fact]
    public void What_was_chosen_for_keys_and_pad_is_there_in_the_next_game_until_it_is_reset()
    {
        var files = new ForgetfulFiles();
        using (var driver = GameDriver.Start("ground", files: files))
        {
            driver.Find<SaveLoadDataManager>().InitializeFromLocal();
            SettingsControlPopup controls = driver.OpenPopup<SettingsControlPopup>();
            driver.Slide(controls.inputBuffer.slider, 0.25f);
            driver.Slide(controls.padWidth.slider, 0);
            driver.Click(controls.swipe.button);
            for (int i = 0; i < 2; i++)
                driver.Click(controls.positionLeftButton);
            driver.Click(controls.closeButton);
            driver.FinishSaving();
        }
        using var next = GameDriver.Start("ground", files: files);
        SettingsControlPopup pad = next.OpenPopup<SettingsControlPopup>();
        Assert.Equal(
            ("25%", "50%", "100%", "30%"),
            (
                pad.inputBuffer.valueText.Value,
                pad.padWidth.valueText.Value,
                pad.padHeight.valueText.Value,
                pad.padOpacity.valueText.Value
            )
        );
        Assert.Equal((true, -20), (SwipeInputSettings.Enabled, ControllerAppearanceSettings.HorizontalOffset));
        next.Click(pad.resetButton);
        Assert.Equal(
            ("100%", "100%", false, 0),
            (
                pad.inputBuffer.valueText.Value,
                pad.padWidth.valueText.Value,
                SwipeInputSettings.Enabled,
                ControllerAppearanceSettings.HorizontalOffset
            )
        );
    }

    [Fact]
    public void The_pad_can_not_be_lost_beside_the_window()
    {
        using var driver = GameDriver.Start("ground");
        ControllerAppearanceSettings.HorizontalOffset = -5000;
        SettingsControlPopup controls = driver.OpenPopup<SettingsControlPopup>();
        Box keys = controls.Object.GetInChildren<ControllerAppearance>().layout;
        Assert.Equal(
            (0, -5000),
            (MathF.Round(keys.AreaOnCanvas.Least.X), ControllerAppearanceSettings.HorizontalOffset)
        );
        ControllerAppearanceSettings.HorizontalOffset = 5000;
        driver.Run(0.1f);
        Assert.Equal(CanvasFit.Width, keys.AreaOnCanvas.Most.X, 1f);
        // Held, the arrow moves it on, as far as the edge. From there one press leads back.
        Vector2 left = driver.PlaceOf(controls.positionLeftButton);
        driver.Touch(1, left);
        driver.Run(1);
        Assert.InRange(ControllerAppearanceSettings.HorizontalOffset, -250, -100);
        driver.Run(4);
        driver.Lift(1, left);
        driver.Run(0.1f);
        Assert.Equal(0, keys.AreaOnCanvas.Least.X, 1f);
        float edge = ControllerAppearanceSettings.HorizontalOffset;
        driver.Click(controls.positionRightButton);
        Assert.Equal(
            edge + ControllerAppearanceSettings.PositionStep,
            ControllerAppearanceSettings.HorizontalOffset,
            0.01f
        );
    }

    [Theory]
    [InlineData(Key.Escape, Key.Escape, Key.Enter, Key.Up, Key.Down, Key.Left, Key.Right)]
    [InlineData(
        Key.ControllerStart,
        Key.ControllerEast,
        Key.ControllerSouth,
        Key.ControllerUp,
        Key.ControllerDown,
        Key.ControllerLeft,
        Key.ControllerRight
    )]
    public void Without_a_pointer_keys_and_game_pads_reach_everything(
        Key open,
        Key back,
        Key press,
        Key up,
        Key down,
        Key left,
        Key right
    )
    {
        using var driver = GameDriver.Start("playground");
        driver.SignIn("seven");
        SaveLoadDataManager.Instance.InitializeFromLocal();
        Press(open);
        driver.Run(0.5f);
        SettingsPopupUI settings = driver.Find<SettingsPopupUI>();
        GoTo(settings.music.slider);
        for (int i = 0; i < 10; i++)
            Press(left);
        GoTo(settings.frameRate.All[0]);
        Press(press);
        GoTo(settings.account.uidCopyButton);
        Press(press);
        Assert.Equal(
            ("0", 30, "플레이어 ID: seven"),
            (settings.music.valueText.Value, driver.Game.Application.PicturesPerSecond, Game.Of<IDesktop>().Clipboard)
        );
        GoTo(settings.controlButton);
        Press(press);
        driver.Run(0.5f);
        GoTo(driver.Find<SettingsControlPopup>().positionLeftButton);
        Press(press);
        Press(back);
        driver.Run(0.5f);
        GoTo(settings.languageButton);
        Press(press);
        driver.Run(0.5f);
        List<SlotUI> languages = [];
        driver.Find<SettingsLanguagePopup>().Object.GetAllInChildren(languages);
        GoTo(languages.Single(static slot => slot.language == LanguageType.English).button);
        Press(press);
        Assert.Equal((-10, Texts.English), (ControllerAppearanceSettings.HorizontalOffset, Game.Of<Texts>().Language));

        // As somebody does who looks where the frame is.
        void GoTo(Touchable element)
        {
            Box frame = KeyCursor.Instance.frame;
            for (int moves = 0; moves < 20; moves++)
            {
                Vector2 way = element.Object.Get<Box>().AreaOnCanvas.Middle - frame.AreaOnCanvas.Middle;
                if (frame.IsActive && way.Length() < 1)
                    return;
                Press(
                    !frame.IsActive || way.Y < -40 ? down
                    : way.Y > 40 ? up
                    : way.X < 0 ? left
                    : right
                );
            }
            Assert.Fail($"{element.Object} can't be reached.");
        }

        void Press(Key key)
        {
            driver.Press(key);
            driver.Run(0.1f);
        }
    }
}
