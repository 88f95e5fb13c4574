using Xunit;

public sealed class ActionSpeedBoostTests : IDisposable
{
    const ActionSpeedBoostManager.BoostUseType Ad = ActionSpeedBoostManager.BoostUseType.Ad,
        Gem = ActionSpeedBoostManager.BoostUseType.Gem;

    readonly GameDriver _driver = GameDriver.Start("ground");

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void It_is_filled_up_and_sold_so_often_a_day()
    {
        _driver.Find<GameManager>().SetState(GameManager.GameState.InRun);
        Assert.Equal([true, true, false], Buy(Ad, 3));
        Assert.Equal(
            (false, true),
            (ActionSpeedBoostManager.CanPurchaseAdBoost(), ActionSpeedBoostManager.CanPurchaseGemBoost())
        );
        Assert.Equal([true, true, true, true, false], Buy(Gem, 5));
        Assert.InRange(ActionSpeedBoostManager.GetRemainingSeconds(), 590, 600);
        Assert.Equal(
            ("2/2", "4/4"),
            (ActionSpeedBoostManager.GetAdDailyUseCountText(), ActionSpeedBoostManager.GetGemDailyUseCountText())
        );
        _driver.Find<SaveLoadDataManager>().Local.actionSpeedBoostLastResetDate = "yesterday";
        Assert.Equal(
            (2, 4),
            (ActionSpeedBoostManager.GetRemainingAdUses(), ActionSpeedBoostManager.GetRemainingGemUses())
        );
    }

    [Fact]
    public void Whoever_comes_later_is_as_quick_and_never_twice_as_quick()
    {
        Player usual = _driver.Put<Player>("warrior", 4, 4);
        (float step, float blow) = Speeds(usual);
        Assert.True(ActionSpeedBoostManager.TryActivateBoost(Ad));
        Player next = _driver.Put<Player>("warrior", 6, 6);
        Assert.Equal((step + 0.1f, blow + 0.1f), Speeds(next));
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
            _driver.Run(1.5f);
        }
        return bought;
    }

    static (float, float) Speeds(Player hero)
    {
        AttributeSystem stats = hero.AttributeSystem;
        return (
            MathF.Round(stats.GetCalculateStat(StatType.MoveSpeed), 4),
            MathF.Round(stats.GetCalculateStat(StatType.AttackSpeed), 4)
        );
    }
}
