/*
 * Reports damage to the raid record on the popup canvas and reads the shown number after each step
 * of the game. The number has to climb to its end without falling, and the record is hidden
 * outside the raid mode.
 */
using Xunit;

public sealed class RaidRecordTests
{
    [Fact]
    public void The_record_of_a_raid_only_counts_up()
    {
        using var driver = GameDriver.Start("ground");
        PopupCanvasManager hub = PopupCanvasManager.Instance;
        hub.SetBorderBlockadeRaidDamage(500, 1000);
        Assert.False(hub.raidRecord.raidRecordRoot.IsActive);
        driver.Find<SaveLoadDataManager>().Progress.gameMode = GameModeType.BorderBlockade;
        var seen = new List<int>();
        // The second number caps the first, so 1200 of 1000 shows 1000. Neither the lower 900 nor
        // 5000 with a limit of -1 moves it afterwards.
        foreach ((long damage, long most) in ((long, long)[])[(1200, 1000), (900, 1000), (5000, -1)])
        {
            hub.SetBorderBlockadeRaidDamage(damage, most);
            for (int i = 0; i < 100; i++)
            {
                driver.Step();
                seen.Add(
                    int.Parse(
                        hub.raidRecord.raidRecordScoreText.Value,
                        System.Globalization.NumberStyles.AllowThousands,
                        System.Globalization.CultureInfo.InvariantCulture
                    )
                );
            }
        }
        Assert.Equal(1000, seen[^1]);
        // Sorting changes nothing only if no number is below the one before.
        Assert.Equal(seen.Order(), seen);
        Assert.Equal((0.53f, 0.8f), (hub.raidRecord.SecondsFor(9), hub.raidRecord.SecondsFor(1_000_000)));
        driver.Find<SaveLoadDataManager>().Progress.gameMode = GameModeType.Normal;
        hub.RefreshBorderBlockadeRaidRecord();
        Assert.False(hub.raidRecord.raidRecordRoot.IsActive);
    }
}
