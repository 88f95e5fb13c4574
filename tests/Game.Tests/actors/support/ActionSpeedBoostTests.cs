/*
 * Checks the speed boost's daily limits, its duration and its effect on the heroes' stats, by
 * calling ActionSpeedBoostManager directly, without popup or payment. Buy repeats an activation
 * and keeps each answer; Speeds reads the two stats that the boost raises.
 */
using Xunit;

public sealed class ActionSpeedBoostTests : IDisposable
{
    const ActionSpeedBoostManager.BoostUseType Ad = ActionSpeedBoostManager.BoostUseType.Ad,
        Gem = ActionSpeedBoostManager.BoostUseType.Gem;

    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Each_day_it_comes_twice_for_an_ad_and_four_times_for_gems()
    {
        _driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        // The third try is refused because two are allowed for ads. Gems have a count of their
        // own, so four more succeed after that.
        Assert.Equal([true, true, false], Buy(Ad, 3));
        Assert.False(ActionSpeedBoostManager.CanPurchaseAdBoost());
        Assert.True(ActionSpeedBoostManager.CanPurchaseGemBoost());
        Assert.Equal([true, true, true, true, false], Buy(Gem, 5));
        Assert.Equal("2/2", ActionSpeedBoostManager.GetAdDailyUseCountText());
        Assert.Equal("4/4", ActionSpeedBoostManager.GetGemDailyUseCountText());

        // A stored day that differs from the current one is enough to start both counts anew, and
        // merely asking for what remains does it.
        _driver.Find<SaveLoadDataManager>().Local.actionSpeedBoostLastResetDate = "yesterday";
        Assert.Equal(2, ActionSpeedBoostManager.GetRemainingAdUses());
        Assert.Equal(4, ActionSpeedBoostManager.GetRemainingGemUses());
    }

    [Fact]
    public void Bought_again_it_lasts_ten_minutes_from_then_on()
    {
        _driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        Buy(Gem, 4);
        // Four purchases don't add up to forty minutes. Each sets the time back to 600 seconds,
        // and the last wait of 1.5 seconds leaves a little less.
        Assert.InRange(ActionSpeedBoostManager.GetRemainingSeconds(), 590, 600);
    }

    [Fact]
    public void Whoever_comes_later_is_as_quick_and_never_twice_as_quick()
    {
        Player usual = _driver.Put<Player>("warrior", 4, 4);
        (float step, float blow) = Speeds(usual);
        Assert.True(ActionSpeedBoostManager.TryActivateBoost(Ad));
        // Put into the room after the boost began, so he has to receive it on arrival.
        Player next = _driver.Put<Player>("warrior", 6, 6);
        Assert.Equal((step + 0.1f, blow + 0.1f), Speeds(next));
        // Applying it again to the same stats must replace the bonus, not add a second 0.1.
        ActionSpeedBoostManager.ApplyCurrentBoostModifier(next.AttributeSystem);
        Assert.Equal((step + 0.1f, blow + 0.1f), Speeds(next));
        Assert.Equal((step + 0.1f, blow + 0.1f), Speeds(usual));
    }

    List<bool> Buy(ActionSpeedBoostManager.BoostUseType how, int times)
    {
        var bought = new List<bool>();
        for (int i = 0; i < times; i++)
        {
            bought.Add(ActionSpeedBoostManager.TryActivateBoost(how));
            // Lets the boost run down from its full duration before the next try.
            _driver.Run(1.5f);
        }
        return bought;
    }

    static (float, float) Speeds(Player hero)
    {
        AttributeSystem stats = hero.AttributeSystem;
        // The tuples are compared exactly, so rounding has to remove the small errors of float
        // sums.
        return (
            MathF.Round(stats.GetCalculateStat(StatType.MoveSpeed), 4),
            MathF.Round(stats.GetCalculateStat(StatType.AttackSpeed), 4)
        );
    }
}
