/*
 * Checks how the gauge for event drops shares its place between several events. The first test
 * feeds the bare rotation with keys and times, the second plays a night with lanterns and shells
 * and reads what the gauge shows. In both, each check builds on the state that the earlier ones
 * left behind.
 */
using Engine;
using Xunit;

public sealed class EventGaugeTests
{
    [Fact]
    public void Each_event_has_its_time()
    {
        var rotation = new EventMonsterDropGaugeRotation();
        // The rotation remembers its key and since when it is shown, so the order of these calls
        // matters. "a" starts at 0 and gives way to "b" at 8. A third key at 9 changes nothing.
        // When "b" is missing at 10, "a" starts afresh and still stands at 17. "c" starts at 10,
        // and "d" follows at 18.1.
        Assert.Equal(
            [-1, 0, 0, 1, 1, 0, 0, 0, 1],
            [
                At(0),
                At(0, "a", "b"),
                At(7.9, "a", "b"),
                At(8, "a", "b"),
                At(9, "a", "b", "c"),
                At(10, "a"),
                At(17, "a", "b"),
                At(10, "c"),
                At(18.1, "c", "d"),
            ]
        );

        int At(double now, params string[] keys) => rotation.Select(keys, now, 8);
    }

    [Fact]
    public void In_a_run_it_counts_lanterns_and_shells_by_turns()
    {
        using var night = new LanternNight();
        night.Driver.Ask(static ct => ShellCollectEventService.Instance.GetStatusAsync(ct, forceRefresh: true));
        GameManager.Instance.SetState(GameManager.GameState.InRun);
        ShellCollectEventGaugeUI gauge = night.Driver.Open<ShellCollectEventGaugeUI>();
        night.Driver.Run(0.5f);
        // Nobody counts what he has never met.
        Assert.False(IsSeen());
        night.PickUp(0, 2);
        night.Driver.Run(0.3f);
        // The pickup alone doesn't bring the gauge, because the note comes first.
        Assert.False(IsSeen());
        // The first lanterns say what they are for, and then are counted.
        Text told = night.Driver.Find<BattlePanelController>().firstNote;
        night.Driver.StepUntil(() => told.IsActive, maxSeconds: 4);
        Assert.Contains(Game.Of<Texts>().Get(night.Lantern.localizedDescription.Name), told.Value);
        night.Driver.Run(0.3f);
        // At first the gauge gives the name of what it counts. The count takes that place a few
        // seconds later.
        Assert.Equal(
            (true, "Lantern", night.Lantern.itemIcon, 2f),
            (IsSeen(), gauge.progressText.Value, gauge.currencyIcon.picture, gauge.progressSlider.value)
        );
        // Whoever points at it reads what it counts.
        Assert.Equal(Game.Of<Texts>().Get(night.Lantern.localizedName.Name), gauge.coin.ShownName);
        night.Driver.Run(4);
        Assert.Equal("2/60 today", gauge.progressText.Value);
        night.Driver.Run(8);
        night.PickUp(2, 1);
        night.Driver.Run(0.3f);
        // One more lantern raises the count, but the note is not told a second time.
        Assert.Equal((false, "3/60 today"), (told.IsActive, gauge.progressText.Value));
        Item shell = night.Driver.Content.Get<Item>("EventCoin");
        // This marks the shell as introduced. That is enough for it to get its turn, even with a
        // count of 0.
        SaveLoadDataManager.Instance.Local.shownIntroductions[$"reward_use_{shell.itemID}"] = 1;
        night.Driver.Run(11);
        Assert.Equal(
            (true, "0/60 today", shell.itemIcon),
            (IsSeen(), gauge.progressText.Value, gauge.currencyIcon.picture)
        );
        GameManager.Instance.SetState(GameManager.GameState.Camp);
        night.Driver.Run(0.3f);
        // Both must be gone: the gauge by its alpha, the coin by being inactive.
        Assert.False(IsSeen() || gauge.coin.IsActive);

        bool IsSeen() => gauge.Object.Get<Group>().alpha > 0;
    }
}
