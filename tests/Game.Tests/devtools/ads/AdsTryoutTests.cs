/*
 * Opens the try-out scene for ads and presses its buttons as a user would. One driver serves a
 * whole test, and xUnit makes a new instance for each test, so no ad is left over from the one
 * before.
 */
using Engine;
using OutGame.Ads;
using Xunit;

public sealed class AdsTryoutTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ads-tryout");

    AdsTryout Screen => _driver.Find<AdsTryout>();

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Each_press_shows_an_ad_that_can_be_left_at_once()
    {
        // The interstitial comes a second time, to show that an ad can follow others.
        foreach (Button shows in new[] { Screen.interstitial, Screen.watch, Screen.interstitial })
        {
            _driver.Click(shows);
            _driver.Run(1);
            AdCardPopup card = _driver.Find<AdCardPopup>();
            Assert.True(card.IsShown);
            _driver.Click(card.leave);
            _driver.Run(1);
            Assert.Equal((false, ""), (card.IsShown, Screen.told.Value));
        }
    }

    [Fact]
    public void A_banner_comes_with_one_press_and_goes_with_the_next()
    {
        // Presses one, two and three: there, gone, there again.
        foreach (bool isThere in new[] { true, false, true })
        {
            _driver.Click(Screen.banner);
            _driver.Run(0.1f);
            Assert.Equal(isThere, _driver.Game.Scenes.Find<AdBanner>() is not null);
        }
    }
}
