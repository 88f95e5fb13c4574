/*
 * Runs the raid damage counter of the popup canvas in a real game. The first two tests write the
 * game mode into the progress of the save and report damage through the hub. They then look at
 * whether the root is active, or at the text after each step of the driver. The last test asks the
 * counter directly how long it counts for a blow of a given size.
 */
using System.Globalization;
using Xunit;

/// <summary>The number that shows during a raid how much damage the boss has taken.</summary>
public sealed class RaidRecordTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground");

    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void It_is_seen_in_raids_only()
    {
        Hub.SetBorderBlockadeRaidDamage(500, 1000);
        Assert.False(Hub.raidRecord.raidRecordRoot.IsActive);
        Play(GameModeType.BorderBlockade);
        Hub.SetBorderBlockadeRaidDamage(500, 1000);
        Assert.True(Hub.raidRecord.raidRecordRoot.IsActive);
        Play(GameModeType.Normal);
        // The mode is only a value in the save, so the hub is called once more before the display
        // is checked.
        Hub.RefreshBorderBlockadeRaidRecord();
        Assert.False(Hub.raidRecord.raidRecordRoot.IsActive);
    }

    [Fact]
    public void It_only_counts_up_and_ends_at_the_health_of_the_boss()
    {
        const int Health = 1000;
        Play(GameModeType.BorderBlockade);
        var seen = new List<int>();
        // The second blow is lower than the first and the third comes with a health of -1. The
        // text may neither fall to 900 nor run on to 5000.
        foreach ((long damage, long health) in ((long, long)[])[(1200, Health), (900, Health), (5000, -1)])
        {
            Hub.SetBorderBlockadeRaidDamage(damage, health);
            for (int i = 0; i < 100; i++)
            {
                _driver.Step();
                seen.Add(
                    int.Parse(
                        Hub.raidRecord.raidRecordScoreText.Value,
                        NumberStyles.AllowThousands,
                        CultureInfo.InvariantCulture
                    )
                );
            }
        }
        Assert.Equal(Health, seen[^1]);
        // Sorting leaves the list as it is only if no sample is lower than the one before it.
        // Equal neighbours are fine.
        Assert.Equal(seen.Order(), seen);
    }

    [Fact]
    public void It_takes_longer_for_a_greater_blow_but_never_a_second() =>
        Assert.Equal((0.53f, 0.8f), (Hub.raidRecord.SecondsFor(9), Hub.raidRecord.SecondsFor(1_000_000)));

    void Play(GameModeType mode) => _driver.Find<SaveLoadDataManager>().Progress.gameMode = mode;
}
