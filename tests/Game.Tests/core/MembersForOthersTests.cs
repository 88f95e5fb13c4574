/*
 * Calls public members one after another and checks the effect of each: souls, bingo slots, the
 * startup gate, a gate blocker, clearing progress, names for telemetry, directions and input
 * locks. The first test shares one driver among unrelated checks, so a failure early on hides the
 * later ones. The last test walks a hero to see whether his input is locked.
 */
using System.Numerics;
using Engine;
using OutGame.Analytics;
using OutGame.Boot;
using Xunit;

/// <summary>Public members that only those call who build on this game.</summary>
public sealed class MembersForOthersTests
{
    [Fact]
    public void Each_does_what_its_name_says()
    {
        using GameDriver driver = GameDriver.Start("ground").LayFloor(8, 3);
        PlayerDudi hero = driver.PutHero<PlayerDudi>("dudi");
        hero.AddSoul();
        hero.AddSoul();
        hero.RemoveSoul();
        Assert.Equal(1, hero.SoulCount);
        // The first call brings the count from 1 to 0, and the second must not take it below.
        hero.RemoveSoul();
        hero.RemoveSoul();
        Assert.Equal(0, hero.SoulCount);

        BingoManager.Instance.LockSlot(2);
        Assert.True(BingoManager.Instance.IsSlotLocked(2));

        // A result can be taken once: the first call consumes it and the second finds none.
        BootstrapStartupGateContext.MarkRunning();
        BootstrapStartupGateContext.SetResult(StartupGateResult.Passed(new()));
        Assert.True(BootstrapStartupGateContext.TryConsumeResolvedResult(out _));
        Assert.False(BootstrapStartupGateContext.TryConsumeResolvedResult(out _));

        ElevatorPortal gate = driver.Put<ElevatorPortal>("golden-elevator", 4, 1);
        ElevatorGridEntity blocker = driver.Put<ElevatorGridEntity>("gate-blocker", 5, 1);
        blocker.ElevatorInitialize(blocker.ThisGrid, gate);
        // Shuts the gate first, so that its being open afterwards is the work of the blocker.
        gate.SetGateState(false, immediate: true);
        blocker.Interact(hero);
        Assert.True(gate.IsOpen);

        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // Camp and a run in progress differ from what clearing leaves behind, so the reset can be
        // seen.
        save.Progress.currentStage = StageType.Camp;
        save.ActiveRun.runInProgress = true;
        save.ClearProgressOnly();
        Assert.Equal((StageType.Prison, false), (save.Progress.currentStage, save.ActiveRun.runInProgress));
    }

    /// <summary>
    /// A missing key falls under "other" and does not throw.
    /// </summary>
    [Theory]
    [InlineData("Stone_Secret_Mine", "hidden_mine")]
    [InlineData("seen_stage3", "challenge")]
    [InlineData(null, "other")]
    public void Events_name_what_was_opened(string? key, string content) =>
        Assert.Equal(content, RetentionTelemetry.MapContentUnlockKey(key));

    [Fact]
    public void Directions_and_hops_are_numbers()
    {
        // 225 fits angles that start at up and grow counter-clockwise: left 90, down 180,
        // down-right 225. Counted from the right, it would be 315.
        Assert.Equal(225, BaseBehaviorModule.ToAngle(Direction.DownRight));
        Assert.Equal(new Vector3(0, -1, 0), DirUtil.ToVector3(CardinalDir.South));
        Assert.Equal(0.5f, Songs.Chart("8 Up").HopPhase(0, 6.5f));
    }

    [Fact]
    public void A_hero_who_takes_over_can_be_steered_whatever_had_locked_him()
    {
        using GameDriver driver = GameDriver.Start("ground").LayFloor(8, 3);
        Player hero = driver.PutHero<PlayerDudi>("dudi");
        Vector2Int start = hero.ThisGrid.pos;
        // Two separate locks, and the one call below has to lift both.
        hero.thisController.SetExternalInputLock(true);
        hero.thisController.LockInputForDeath();
        Walk();
        // Shows that the locks hold, or the walk at the end would prove nothing.
        Assert.Equal(start, hero.ThisGrid.pos);
        hero.thisController.EnableInputAfterPartySwap();
        Walk();
        Assert.NotEqual(start, hero.ThisGrid.pos);

        void Walk()
        {
            // A second is time enough for the step to a neighbouring tile to show in his grid.
            driver.Press(Key.D);
            driver.Run(1);
        }
    }
}
