/*
 * Follows the notice of a risen combat power: what its two numbers read as time passes, when it
 * goes, and whether news that a screen has hidden are told after that screen closes. Some tests
 * call Show on the controller, others its static methods, which find the hero and the controller
 * themselves. The tests about waiting news place a hero and force the camp panel visible, then
 * open and close a MergeGuide. Elapsed time decides most results, so each test starts a driver of
 * its own.
 */
using Xunit;

/// <summary>The word that a hero has become stronger.</summary>
public sealed class PowerUpIndicatorTests
{
    [Fact]
    public void The_old_number_runs_into_the_new_one_and_a_newer_rise_begins_again()
    {
        using var driver = GameDriver.Start("ground");
        PowerUpIndicatorController shown = driver.Find<PopupCanvasManager>().powerUpIndicator;
        // Equal numbers are no rise, so nothing appears.
        shown.Show(1000, 1000);
        Assert.False(shown.IsActive);
        shown.Show(1000, 1003);
        Assert.Equal(("1,000", "+3"), (shown.mainValueText.Value, shown.subValueText.Value));
        // After 1.12 s two of the three points have moved over: 1,002 and +1 still add up to
        // 1,003. Once nothing is left, the second text is switched off instead of reading +0.
        driver.Run(0.6f + 0.52f);
        Assert.Equal(("1,002", "+1"), (shown.mainValueText.Value, shown.subValueText.Value));
        driver.Run(1.2f);
        Assert.Equal(("1,003", false), (shown.mainValueText.Value, shown.subValueText.Object.IsOn));
        shown.Show(99_999, 123_450);
        // The notice is still there after 3 s and gone after 3.4 s. 123,450 is shortened to
        // 123.5k, with a small k where the currency counters write a large one.
        driver.Run(3);
        Assert.Equal(("123.5k", true), (shown.mainValueText.Value, shown.IsActive));
        driver.Run(0.4f);
        Assert.False(shown.IsActive);
    }

    [Fact]
    public void It_never_lies_over_a_screen_that_has_no_room_for_it()
    {
        using var driver = GameDriver.Start("ground");
        PowerUpIndicatorController shown = driver.Find<PopupCanvasManager>().powerUpIndicator;
        shown.Show(1000, 1003);
        driver.Run(0.2f);
        Assert.True(shown.IsActive);
        // Opening the screen is enough to hide the notice; nothing tells the controller directly.
        Popups.Open<MergeGuide>();
        driver.Run(0.2f);
        Assert.False(shown.IsActive);
    }

    /// <summary>The player may change his hero on the screen that has hidden the news.</summary>
    [Theory]
    [InlineData(PlayerType.Warrior, true)]
    [InlineData(PlayerType.Archer, false)]
    public void News_that_wait_for_the_camp_are_told_of_the_same_hero_only(PlayerType next, bool isTold)
    {
        using var driver = GameDriver.Start("ground");
        driver.Put<Player>("warrior", 4, 4);
        driver.Open<FixedCanvasManager>().ForceCampPanelVisible();
        PowerUpIndicatorController shown = driver.Find<PopupCanvasManager>().powerUpIndicator;
        shown.Show(1, 2);
        MergeGuide screen = Popups.Open<MergeGuide>();
        driver.Run(0.5f);
        Assert.False(shown.IsActive);
        // The hero type changes while the screen is still open. The news were made for the type
        // that was current at Show, so they return for Warrior and are dropped for Archer.
        driver.Find<GameManager>().currentPlayerType = next;
        screen.Close();
        driver.Run(0.5f);
        Assert.Equal(isTold, shown.IsActive);
    }

    [Theory]
    [InlineData(0.5f, true)]
    [InlineData(0.8f, false)]
    public void A_rise_whose_number_was_seen_is_not_told_again(float seconds, bool isToldAgain)
    {
        using var driver = GameDriver.Start("ground");
        driver.Put<Player>("warrior", 4, 4);
        driver.Open<FixedCanvasManager>().ForceCampPanelVisible();
        PowerUpIndicatorController shown = driver.Find<PopupCanvasManager>().powerUpIndicator;
        shown.Show(1, 2);
        // This is how long the notice was visible before the screen hid it. After 0.5 s the rise
        // counts as unseen and is told again, after 0.8 s as seen; the limit lies between the two.
        driver.Run(seconds);
        MergeGuide screen = Popups.Open<MergeGuide>();
        driver.Run(0.5f);
        screen.Close();
        driver.Run(0.5f);
        Assert.Equal(isToldAgain, shown.IsActive);
    }

    [Fact]
    public void News_of_one_hero_do_not_hold_up_those_of_the_next()
    {
        using var driver = GameDriver.Start("ground");
        driver.Put<Player>("warrior", 4, 4);
        driver.Open<FixedCanvasManager>().ForceCampPanelVisible();
        MergeGuide screen = Popups.Open<MergeGuide>();
        PowerUpIndicatorController.TellInCamp(1);
        // The 1 told before this belongs to the former hero. If it stayed in the way, the Archer's
        // 2 and 3 would not be told when the screen closes. The main number starts at the lower
        // value, hence the 2.
        driver.Find<GameManager>().currentPlayerType = PlayerType.Archer;
        PowerUpIndicatorController.TellInCamp(2);
        PowerUpIndicatorController.TellInCamp(3);
        screen.Close();
        driver.Run(0.5f);
        PowerUpIndicatorController shown = driver.Find<PopupCanvasManager>().powerUpIndicator;
        Assert.Equal((true, "2"), (shown.IsActive, shown.mainValueText.Value));
    }

    [Fact]
    public void Only_a_rise_is_told()
    {
        using var driver = GameDriver.Start("ground");
        PowerUpIndicatorController shown = driver.Find<PopupCanvasManager>().powerUpIndicator;
        // No hero has been placed yet, so there is no power to compare with and nothing is shown.
        PowerUpIndicatorController.TryNotifyCombatIncreaseFromSnapshot(0);
        Assert.False(shown.IsActive);
        Player hero = driver.Put<Player>("warrior", 4, 4);
        // This snapshot is used twice: first with the power unchanged, which is no rise, then
        // after ten more attack, when the hero's present power lies above it.
        Assert.True(CombatPowerSnapshots.TryRoundActiveCombatPower(out int power));
        PowerUpIndicatorController.TryNotifyCombatIncreaseFromSnapshot(power);
        Assert.False(shown.IsActive);
        hero.AttributeSystem.AddModifier(
            StatType.Attack,
            new(10, ModifierType.Const, "Stone:1", StatModifierLayer.Meta)
        );
        PowerUpIndicatorController.TryNotifyCombatIncreaseFromSnapshot(power);
        Assert.True(shown.IsActive);
    }
}
