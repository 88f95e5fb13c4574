/*
 * Checks which blessings and karma effects a content policy switches off, and from when to when it
 * counts. A policy goes in through TryApplyDto, which takes it whole or refuses it, and the static
 * service then answers questions about single ids. Tests that need a policy to outlive a game
 * start two drivers, or a store and a driver, on the same files. During a run the answers stay as
 * they were when it began.
 */
using Xunit;

public sealed class RunContentPolicyTests
{
    [Fact]
    public void The_last_good_policy_counts_until_there_is_a_newer_one()
    {
        var disk = new ForgetfulFiles();
        using (GameDriver driver = GameDriver.Start(files: disk))
        {
            Assert.False(RunContentPolicyRuntimeService.IsBlessDisabled(1003));
            Assert.True(
                RunContentPolicyRuntimeService.TryApplyDto(
                    new()
                    {
                        schemaVersion = 1,
                        revision = " r1 ",
                        disabledBlessItemIds = [1003, 1003, 1001],
                        disabledKarmaPositiveEffectIds = ["Fire_Up", "fire_up"],
                    }
                )
            );
            // The ids come back sorted and without the double: 1003, 1003, 1001 turn into 1001,
            // 1003.
            Assert.Equal([1001, 1003], RunContentPolicyRuntimeService.CloneCurrentDto().disabledBlessItemIds);
            // Names that differ only in case count as one, and the first spelling is kept. The
            // question below may differ in case and have blanks around it.
            Assert.Equal(["Fire_Up"], RunContentPolicyRuntimeService.CloneCurrentDto().disabledKarmaPositiveEffectIds);
            Assert.True(RunContentPolicyRuntimeService.IsKarmaPositiveDisabled(" FIRE_UP "));
        }
        // The second game has been given no policy yet, so what it knows can only come from the
        // files that the first one left.
        using (GameDriver driver = GameDriver.Start(files: disk))
        {
            Assert.True(RunContentPolicyRuntimeService.IsBlessDisabled(1003));
            Assert.Equal(RunContentPolicySource.LastKnownGood, RunContentPolicyRuntimeService.Source);
            // A newer policy replaces the older one and isn't merged with it: r2 names no
            // blessing, so 1003 is allowed again.
            Assert.True(RunContentPolicyRuntimeService.TryApplyDto(new() { schemaVersion = 1, revision = "r2" }));
            Assert.False(RunContentPolicyRuntimeService.IsBlessDisabled(1003));
        }
    }

    [Fact]
    public void One_wrong_entry_refuses_a_whole_policy()
    {
        using GameDriver driver = GameDriver.Start();
        Assert.False(
            RunContentPolicyRuntimeService.TryApplyDto(
                new()
                {
                    schemaVersion = 1,
                    revision = "r",
                    disabledBlessItemIds = [7, 0],
                }
            )
        );
        Assert.False(
            RunContentPolicyRuntimeService.TryApplyDto(
                new()
                {
                    schemaVersion = 1,
                    revision = "r",
                    disabledKarmaNegativeEffectIds = ["fine", ""],
                }
            )
        );
        Assert.False(RunContentPolicyRuntimeService.TryApplyDto(new() { schemaVersion = 2, revision = "r" }));
        Assert.False(RunContentPolicyRuntimeService.TryApplyDto(null));
        // 7 was a good entry beside the wrong 0, and it mustn't have been taken over on its own.
        Assert.False(RunContentPolicyRuntimeService.IsBlessDisabled(7));
    }

    [Fact]
    public void A_run_keeps_what_it_began_with()
    {
        const int Blessing = 1003;
        using GameDriver driver = GameDriver.Start("1.Game");
        driver.SignIn();
        driver.WaitForPlay();
        driver.BeginRun();
        Assert.True(
            RunContentPolicyRuntimeService.TryApplyDto(
                new()
                {
                    schemaVersion = 1,
                    revision = "later",
                    disabledBlessItemIds = [Blessing],
                }
            )
        );
        // The policy was accepted above, but the run still goes by the one it began with. The end
        // of the run lets the new one count.
        Assert.False(RunContentPolicyRuntimeService.IsBlessDisabled(Blessing));
        GameManager.Instance.GameClear();
        Assert.True(RunContentPolicyRuntimeService.IsBlessDisabled(Blessing));
    }

    [Fact]
    public void A_damaged_copy_switches_nothing_off()
    {
        var disk = new ForgetfulFiles();
        var settings = new Engine.KeyValueStore(disk);
        // Written straight into the store, past the checks of TryApplyDto, with a schema version
        // that they refuse.
        settings.SetText(
            "ops.runContentPolicy.lastKnownGood.prod.v1",
            """{"policy":{"schemaVersion":2,"revision":"r"}}"""
        );
        // The text has to be in the files before the driver starts and reads them.
        settings.Flush();
        using GameDriver driver = GameDriver.Start(files: disk);
        Assert.False(RunContentPolicyRuntimeService.IsBlessDisabled(1003));
        Assert.Equal(
            (RunContentPolicySource.EmbeddedFallback, "embedded-empty"),
            (RunContentPolicyRuntimeService.Source, RunContentPolicyRuntimeService.GetCurrentSnapshot().Revision)
        );
    }
}
