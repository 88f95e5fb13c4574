using Xunit;

public sealed class KeyPurseTests
{
    /// <summary>The days begin at midnight in Korea.</summary>
    [Fact]
    public void Whoever_plays_over_midnight_sees_the_keys_of_the_new_day()
    {
        var clock = new WallClock(new(2026, 3, 2, 14, 59, 0, TimeSpan.Zero));
        using GameDriver driver = GameDriver.Start("ground", wallClock: clock);
        clock.Game = driver.Game;
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        UserCurrencyManager purse = driver.Find<UserCurrencyManager>();
        driver.Ask(_ => purse.RefreshKeysFromCloudAsync(showLoading: false));
        Assert.True(driver.Ask(_ => purse.TrySpendKeyWithServerAsync("golden_key", 2, showLoading: false)));
        driver.Run(3);
        Assert.Equal(1, purse.GoldenKey);
        driver.StepUntil(() => purse.GoldenKey == UserCurrencyManager.Rules.dailyKeys["goldenKey"], 65);
    }
}
