/*
 * Plays through the settings for keys and pad in a driven game and checks what they show, keep and
 * move. The first two tests use a pointer: they slide, click and hold a touch. The two theories do
 * without one and go through PlayerWithoutPointer, which presses keys or pad buttons and steers by
 * the place of the focus frame. Results are read from texts in the popups as well as from the
 * static settings, since a text alone would not prove that the value behind it has changed.
 */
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
            // The lowest point of this slider is not 0%: its text reads 50% in the next game,
            // whereas 0.25 on the buffer reads 25%.
            driver.Slide(controls.padWidth.slider, 0);
            driver.Click(controls.swipe.button);
            // Two presses from 0 give the -20 that is expected below, 10 for each.
            for (int i = 0; i < 2; i++)
                driver.Click(controls.positionLeftButton);
            driver.Click(controls.closeButton);
            // Saving has to end before the driver is disposed, as the next game is handed nothing
            // but the files.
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
        // Only the drawn pad is held at the edge: its left side rests at 0 while the stored offset
        // stays at -5000.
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
        // The touch began with a stored offset of 5000. That it lies between -250 and -100 after
        // one second shows that the excess beyond the edge doesn't hold the pad up for long.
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
    [InlineData(false)]
    [InlineData(true)]
    public void Without_a_pointer_the_settings_can_be_changed(bool hasGamePad)
    {
        using GameDriver driver = StartPlayground();
        var player = new PlayerWithoutPointer(driver, hasGamePad);
        SettingsPopupUI settings = player.OpenSettings();
        player.GoTo(settings.music.slider);
        // On a slider, left lowers the value and doesn't move the frame away. The scale ends at
        // 10, so ten presses bring it down to 0 even from the top.
        for (int i = 0; i < 10; i++)
            player.GoLeft();
        player.Choose(settings.frameRate.All[0]);
        player.Choose(settings.account.uidCopyButton);
        Assert.Equal(
            ("0", 30, "플레이어 ID: seven"),
            (settings.music.valueText.Value, driver.Game.Application.PicturesPerSecond, Game.Of<IDesktop>().Clipboard)
        );
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Without_a_pointer_the_screens_behind_the_settings_can_be_used(bool hasGamePad)
    {
        using GameDriver driver = StartPlayground();
        var player = new PlayerWithoutPointer(driver, hasGamePad);
        SettingsPopupUI settings = player.OpenSettings();
        player.Choose(settings.controlButton);
        driver.Run(0.5f);
        player.Choose(driver.Find<SettingsControlPopup>().positionLeftButton);
        // This closes the control page alone, so that GoTo can reach the language button of the
        // settings beneath it.
        player.GoBack();
        player.Choose(settings.languageButton);
        driver.Run(0.5f);
        List<SlotUI> languages = [];
        driver.Find<SettingsLanguagePopup>().Object.GetAllInChildren(languages);
        player.Choose(languages.Single(static slot => slot.language == LanguageType.English).button);
        Assert.Equal(
            (-ControllerAppearanceSettings.PositionStep, Texts.English),
            (ControllerAppearanceSettings.HorizontalOffset, Game.Of<Texts>().Language)
        );
    }

    /// <summary>
    /// Signs in with the id that the clipboard is expected to hold later. The caller disposes of
    /// the driver.
    /// </summary>
    static GameDriver StartPlayground()
    {
        GameDriver driver = GameDriver.Start("playground");
        driver.SignIn("seven");
        SaveLoadDataManager.Instance.InitializeFromLocal();
        return driver;
    }

    /// <summary>Somebody with a keyboard or a game pad, who looks where the frame is and moves it on.</summary>
    sealed class PlayerWithoutPointer(GameDriver driver, bool hasGamePad)
    {
        public SettingsPopupUI OpenSettings()
        {
            Press(hasGamePad ? Key.ControllerStart : Key.Escape);
            driver.Run(0.5f);
            return driver.Find<SettingsPopupUI>();
        }

        public void Choose(Touchable element)
        {
            GoTo(element);
            Press(hasGamePad ? Key.ControllerSouth : Key.Enter);
        }

        /// <summary>
        /// Before each press it measures the way from the middle of the frame to that of the
        /// element, and stops when less than 1 is left. Up is positive and height comes first: a
        /// way of (120, -95) presses down, and once the height differs by no more than 40 it goes
        /// left or right. A hidden frame is woken with down.
        /// </summary>
        public void GoTo(Touchable element)
        {
            Box frame = KeyCursor.Instance.frame;
            // The limit turns an endless search into a failure. The place is checked before a
            // press and not after the last one, so 19 presses are the most that can succeed.
            for (int moves = 0; moves < 20; moves++)
            {
                Vector2 way = element.Object.Get<Box>().AreaOnCanvas.Middle - frame.AreaOnCanvas.Middle;
                if (frame.IsActive && way.Length() < 1)
                    return;
                if (!frame.IsActive || way.Y < -40)
                    Press(hasGamePad ? Key.ControllerDown : Key.Down);
                else if (way.Y > 40)
                    Press(hasGamePad ? Key.ControllerUp : Key.Up);
                else if (way.X < 0)
                    GoLeft();
                else
                    Press(hasGamePad ? Key.ControllerRight : Key.Right);
            }
            Assert.Fail($"{element.Object} can't be reached.");
        }

        public void GoLeft() => Press(hasGamePad ? Key.ControllerLeft : Key.Left);

        public void GoBack()
        {
            Press(hasGamePad ? Key.ControllerEast : Key.Escape);
            driver.Run(0.5f);
        }

        void Press(Key key)
        {
            driver.Press(key);
            // Without this pause GoTo could measure the frame before it has moved.
            driver.Run(0.1f);
        }
    }
}
