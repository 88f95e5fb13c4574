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
        BingoManager board = BingoManager.Instance;
        BorderBlockadeService raid = BorderBlockadeService.Instance;
        MoonCollectRhythmChart chart = Songs.Chart("8 Up");
        (string Name, object? Expected, Func<object?> Ask)[] members = [("the newest soul goes", 1, () =>
            {
                hero.AddSoul();
                hero.AddSoul();
                hero.RemoveSoul();
                return hero.SoulCount;
            }), ("without souls none goes", 0, () =>
            {
                hero.RemoveSoul();
                hero.RemoveSoul();
                return hero.SoulCount;
            }), ("a slot is locked", (false, true), () =>
            {
                bool before = board.IsSlotLocked(2);
                board.LockSlot(2);
                return (before, board.IsSlotLocked(2));
            }), ("the gate's answer is given once", (true, false), () =>
            {
                BootstrapStartupGateContext.MarkRunning();
                BootstrapStartupGateContext.SetResult(StartupGateResult.Passed(new()));
                return (
                    BootstrapStartupGateContext.TryConsumeResolvedResult(out _),
                    BootstrapStartupGateContext.TryConsumeResolvedResult(out _)
                );
            }), ("a touch opens the gate", (false, true), () =>
            {
                ElevatorPortal gate = driver.Put<ElevatorPortal>("golden-elevator", 4, 1);
                ElevatorGridEntity blocker = driver.Put<ElevatorGridEntity>("gate-blocker", 5, 1);
                blocker.ElevatorInitialize(blocker.ThisGrid, gate);
                gate.SetGateState(false, immediate: true);
                bool before = gate.IsOpen;
                blocker.Interact(hero);
                return (before, gate.IsOpen);
            }), ("a piece hides its kind", (true, false, true), () =>
                {
                    EquipmentSlotUI slot = driver.Content.Get<Template>("equipment-slot").Copy().Get<EquipmentSlotUI>();
                    slot.Setup(new EquipmentInstance(EquipmentGame.Item(driver, EquipmentGame.Pearl)), null);
                    bool before = slot.equipCategoryIconImage.Object.IsOn;
                    slot.SetEquipCategoryBadgeAllowed(false);
                    bool hidden = slot.equipCategoryIconImage.Object.IsOn;
                    slot.SetEquipCategoryBadgeAllowed(true);
                    return (before, hidden, slot.equipCategoryIconImage.Object.IsOn);
                }
            ),
            ("the save forgets its run", (StageType.Prison, false, 7), () =>
                {
                    SaveLoadDataManager save = SaveLoadDataManager.Instance;
                    save.Progress.currentStage = StageType.Camp;
                    save.ActiveRun.runInProgress = true;
                    save.Runtime.inventory.pickaxes = 7;
                    save.ClearProgressOnly();
                    return (
                        save.Progress.currentStage,
                        save.ActiveRun.runInProgress,
                        save.Runtime.inventory.pickaxes
                    );
                }
            ),
            ("a fight is given once", (true, false), () =>
            {
                raid.PendingRun = new();
                return (raid.ConsumePendingRun() is not null, raid.ConsumePendingRun() is not null);
            }), ("half a hop", 0.5f, () => chart.HopPhase(0, 6.5f)), ("left", 90f, () => BaseBehaviorModule.ToAngle(Direction.Left)), ("down right", 225f, () => BaseBehaviorModule.ToAngle(Direction.DownRight)), ("south", new Vector3(0, -1, 0), () => DirUtil.ToVector3(CardinalDir.South)), ("mine before stone", "hidden_mine", () => RetentionTelemetry.MapContentUnlockKey("Stone_Secret_Mine")), ("third stage", "challenge", () => RetentionTelemetry.MapContentUnlockKey("seen_stage3")), ("no key", "other", () => RetentionTelemetry.MapContentUnlockKey(null))];
        Assert.All(members, static member => Assert.Equal((member.Name, member.Expected), (member.Name, member.Ask())));
    }

    [Fact]
    public void A_hero_who_takes_over_can_be_steered_whatever_had_locked_him()
    {
        using GameDriver driver = GameDriver.Start("ground").LayFloor(8, 3);
        Player hero = driver.PutHero<PlayerDudi>("dudi");
        Vector2Int start = hero.ThisGrid.pos;
        hero.thisController.SetExternalInputLock(true);
        hero.thisController.LockInputForDeath();
        Walk();
        Assert.Equal(start, hero.ThisGrid.pos);
        hero.thisController.EnableInputAfterPartySwap();
        Walk();
        Assert.NotEqual(start, hero.ThisGrid.pos);

        void Walk()
        {
            driver.Press(Key.D);
            driver.Run(1);
        }
    }
}
