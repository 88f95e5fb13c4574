/*
 * Follows one attack speed boost from its purchase in the camp until it ends in a run. The badge,
 * the daily counters and the hero's own stat are read side by side, because all of them must agree
 * on whether the boost is active.
 */
using Engine;
using Xunit;

public sealed class BoostBadgeTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void A_boost_bought_in_the_camp_runs_out_in_the_run()
    {
        Player hero = _driver.Put<Player>("warrior", 4, 4);
        _driver.Open<FixedCanvasManager>();
        BoostBadge badge = _driver.Find<BoostBadge>();
        float slow = hero.AttributeSystem.GetCalculateStat(StatType.AttackSpeed);
        Assert.True(ActionSpeedBoostManager.TryActivateBoost(ActionSpeedBoostManager.BoostUseType.Ad));
        // While one boost is active a second is refused, and the refusal costs no use: the gem
        // counter below still reads 0/4.
        Assert.False(ActionSpeedBoostManager.TryActivateBoost(ActionSpeedBoostManager.BoostUseType.Gem));
        // Two seconds in the camp take nothing off the ten minutes.
        _driver.Run(2);
        Assert.Equal(
            (true, "10:00", "1/2", "0/4"),
            (
                badge.actionSpeedBoostRoot.IsActive,
                badge.actionSpeedBoostTimerText.Value,
                ActionSpeedBoostManager.GetAdDailyUseCountText(),
                ActionSpeedBoostManager.GetGemDailyUseCountText()
            )
        );
        Assert.NotEqual(slow, hero.AttributeSystem.GetCalculateStat(StatType.AttackSpeed));
        _driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        Play(seconds: 60);
        Assert.Equal("09:00", badge.actionSpeedBoostTimerText.Value);
        // With the 60 s before, this makes 601 s, one more than the 600 s of the boost.
        Play(seconds: 9 * 60 + 1);
        Assert.Equal(
            (false, slow),
            (badge.actionSpeedBoostRoot.IsActive, hero.AttributeSystem.GetCalculateStat(StatType.AttackSpeed))
        );
    }

    /// <summary>Without waiting for the server in each step, which would take long here.</summary>
    void Play(int seconds)
    {
        for (int i = 0; i < seconds * Clock.StepsPerSecond; i++)
            _driver.Game.Step();
    }
}
