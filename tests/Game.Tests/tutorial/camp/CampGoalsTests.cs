/*
 * Checks that the guide in the camp, once it points at the statue, leads on to the stair gate even
 * if the player's count of defeats rises on the way.
 */
using Xunit;

public sealed class CampGoalsTests
{
    /// <summary>His last run was told late, and with it he has ended more than a newcomer.</summary>
    [Fact]
    public void Whoever_is_led_to_the_statue_is_led_on_though_he_is_no_newcomer_any_more()
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        driver.WaitForCamp();
        GameManager play = driver.Find<GameManager>();
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.Server.campTutorialDone = true;
        driver.Game.Add(new FirstLessons.School());
        CampGoals.Resume();
        Assert.Same(driver.Find<Alter>().Object, play.ActivePlayer.exitDirectionGuide.blessingPointer.Target);
        // Raised only after the guide has its target, since the test is about a player who is
        // already being led.
        save.Server.deathCount = 6;
        new Newcomer(driver, new(1)).Until(() => save.Progress.campTempleBlessingConsumedThisCycle, 40);
        // The gate is the one goal left; the second place is empty.
        Assert.Equal((driver.Find<StairGate>().Object, null), play.ActivePlayer.exitDirectionGuide.Goals);
    }
}
