using Engine;
using Xunit;

public sealed class SettingsTests
{
    [Fact]
    public void Escape_holds_the_game_and_goes_on_and_the_chosen_language_is_kept()
    {
        using var driver = GameDriver.Start("playground");
        Press();
        SettingsPopupUI settings = driver.Find<SettingsPopupUI>();
        Assert.Equal((true, 0), (settings.IsOpen, driver.Game.Clock.Scale));
        driver.Click(settings.language);
        Assert.Equal(("en", "en-US"), (Game.Of<Texts>().Language, Game.Of<KeyValueStore>().GetText("pref_locale_code")));
        Press();
        Assert.Equal((false, 1), (settings.IsOpen, driver.Game.Clock.Scale));

        // One press closes one thing.
        driver.Click(driver.Find<PlaygroundScreen>().popups);
        driver.Run(1);
        Press();
        Assert.False(settings.IsOpen);

        // Nobody would see them behind a cover.
        driver.Find<TransitionCanvasManager>().Cover(TransitionType.Fade);
        driver.Run(1);
        Press();
        Assert.Equal((false, 1), (settings.IsOpen, driver.Game.Clock.Scale));

        void Press()
        {
            driver.Press(Key.Escape);
            driver.Run(0.5f);
        }
    }
}
