using Engine;
using OutGame.Auth;
using Xunit;

/// <summary>From the bed beside Hazel into the next run and home again, with what was bought.</summary>
public sealed class KarmaShopTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game");

    public KarmaShopTests()
    {
        Task entry = GuestEntry.SignInAsync();
        _driver.StepUntil(() => entry.IsCompleted && !Run.InGamePlayPauseCheck(), maxSeconds: 10);
    }

    static GameManager Run => GameManager.Instance!; // Part of every game.
    static KarmaManager Karma => KarmaManager.Instance!; // As above.
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance!; // As above.
    static Player Hero => Run.ActivePlayer!; // He stands in the camp.
    static RunInventory Bought => Save.ActiveRun.inventory;
    static KarmaUIController Shop => Popups.Get<KarmaShopPopup>().Object.Get<KarmaUIController>()!; // Part of its template.

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void What_he_touches_twice_makes_him_stronger_for_one_run()
    {
        Sell(KarmaShopStatType.Hp);
        WakeUp(karma: 6);
        Assert.False(IsPortalOpen);
        float health = Hero.MaxHp;
        Walk(Key.W, Key.W, Key.W, Key.A);
        _driver.StepUntil(() => Shop.popup.IsOpen, maxSeconds: 2);
        // Whoever still taps from walking buys nothing by that.
        _driver.Click(Shop.slots[0]);
        _driver.Click(Shop.slots[0]);
        Assert.Equal(6, Karma.CurrentKarmaPoints);
        _driver.StepUntil(() => !Shop.popup.canvasGroup.isLocked, maxSeconds: 2);
        _driver.Run(0.1f);
        _driver.Click(Shop.slots[0]);
        _driver.Click(Shop.slots[0]);
        Assert.Equal((5f, health * 1.1f), (Karma.CurrentKarmaPoints, Hero.MaxHp));
        _driver.Click(Shop.reincarnateButton);
        _driver.StepUntil(() => !Shop.popup.Object.IsActive, maxSeconds: 2);
        Assert.True(IsPortalOpen);

        GoOut();
        Assert.Equal((health * 1.1f, 0f), (Hero.MaxHp, Karma.CurrentKarmaPoints));
        WakeUp(karma: 0);
        Assert.Equal((health, true), (Hero.MaxHp, IsPortalOpen));
        GoOut();
        Assert.Equal(health, Hero.MaxHp);
    }

    bool IsPortalOpen => _driver.Find<KarmaShopPortal>() is { IsOpen: true };

    /// <summary>Nothing else lies on the counter.</summary>
    static void Sell(params KarmaShopStatType[] stats) => Karma.shopCatalog = new() { statUpgrades = [.. Karma.shopCatalog!.statUpgrades.Where(sold => stats.Contains(sold.type))] }; // Content has one.

    void WakeUp(int karma)
    {
        Save.Runtime.karmaLevelPoints = karma;
        Run.Waking.Come(hasFallen: false);
        _driver.StepUntil(() => !Run.InGamePlayPauseCheck(), maxSeconds: 10);
    }

    void Walk(params Key[] steps)
    {
        foreach (Key step in steps)
        {
            _driver.Press(step);
            _driver.Run(0.4f);
        }
    }

    void GoOut()
    {
        Run.ProceedCampToLobby();
        _driver.StepUntil(() => Run.CurrentRoom?.roomData?.roomType == RoomType.Lobby && !Run.InGamePlayPauseCheck(), maxSeconds: 10);
        Run.OnStageClear();
        _driver.StepUntil(() => Run.CurrentState == GameManager.GameState.InRun && !Run.InGamePlayPauseCheck(), maxSeconds: 15);
    }
}
