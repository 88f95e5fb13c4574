using Xunit;

public sealed class BoostDayTests
{
    /// <summary>Who has the list open at midnight would enter for twice the reward, and get the plain one.</summary>
    /// <param name="day">A Friday and a Sunday of July, half a minute before midnight in Korea.</param>
    [Theory]
    [InlineData(24, true)]
    [InlineData(26, false)]
    public void At_midnight_the_list_of_modes_says_what_pays_more_from_now_on(int day, bool isBoosted)
    {
        using var game = new SummonGame(
            "ground",
            content: SummonGame.Rich(),
            clock: new WallClock(new DateTimeOffset(2026, 7, day, 14, 59, 30, TimeSpan.Zero))
        );
        PopupCanvasManager.Instance.OpenEventModePopup();
        game.Driver.Run(1);
        Assert.Equal(!isBoosted, HasBadge());
        game.Driver.Run(40);
        Assert.Equal(isBoosted, HasBadge());

        bool HasBadge() =>
            game.Driver.FindAll<SpecialDungeonRewardBoostBadgeUI>().Exists(static one => one.badge.IsActive);
    }
}
