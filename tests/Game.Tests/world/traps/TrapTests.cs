using System.Numerics;
using Xunit;

public sealed class TrapTests : IDisposable
{
    readonly TrapRoom _room = new();

    public void Dispose() => _room.Dispose();

    [Fact]
    public void A_direction_without_a_name_stops_saws_and_sends_arrows_to_the_left()
    {
        Assert.Equal(default, ((SawDirection)8).ToVector());
        Assert.Equal(-Vector3.UnitX, TrapArrowWall.GetDirectionVector((WallTrapDirection)4));
    }

    [Fact]
    public void Only_a_hero_on_foot_triggers_a_trap()
    {
        TestTrap trap = _room.Driver.Put(new TestTrap(), 3, 4);
        trap.OnCharacterEnter(_room.Foe);
        _room.Hero.MoveSystem.moveType = MovementType.Flying;
        trap.OnCharacterEnter(_room.Hero);
        Assert.Equal((0, false), (trap.Entered, trap.HasBeenTriggered));
        _room.Hero.MoveSystem.moveType = MovementType.SlideGround;
        trap.OnCharacterEnter(_room.Hero);
        trap.OnCharacterLeave(_room.Hero);
        Assert.Equal((1, 0, true), (trap.Entered, trap.Left, trap.HasBeenTriggered));
        trap.triggerCondition = TriggerCondition.OnLeave;
        trap.OnCharacterEnter(_room.Hero);
        trap.OnCharacterLeave(_room.Hero);
        Assert.Equal((1, 1), (trap.Entered, trap.Left));
    }

    [Fact]
    public void A_disarmed_trap_waits_until_it_is_armed_or_begins_anew()
    {
        TestTrap trap = _room.Driver.Put(new TestTrap(), 3, 4);
        trap.Disarm();
        trap.TryTriggerEnter(_room.Hero);
        trap.ResetTrap(rearm: false);
        Assert.Equal((0, false), (trap.Entered, trap.IsArmed));
        trap.ResetTrap(rearm: true);
        trap.Arm();
        trap.TryTriggerEnter(_room.Hero);
        Assert.Equal((1, 1), (trap.Entered, trap.Armed));
        trap.Disarm();
        trap.Object.IsOn = false;
        trap.Object.IsOn = true;
        Assert.Equal((true, false), (trap.IsArmed, trap.HasBeenTriggered));
    }

    [Fact]
    public void Traps_that_act_by_themselves_need_a_fight_in_their_own_room()
    {
        GameManager game = GameManager.Instance;
        Assert.True(TrapCombatState.IsActiveCombat(_room.Room));
        Assert.False(TrapCombatState.IsActiveCombat(null));
        game.SetRoomPhase(GameManager.RoomPhase.Entry);
        Assert.False(TrapCombatState.IsActiveCombat(_room.Room));
        game.SetRoomPhase(GameManager.RoomPhase.Active);
        game.SetState(GameManager.GameState.Camp);
        Assert.False(TrapCombatState.IsActiveCombat(_room.Room));
        game.SetState(GameManager.GameState.InRun);
        RoomController.EnemySpawnReservation? awaited = _room.Room.ReserveEnemySpawns(1, allowForceClear: false);
        _room.Foe.HealthSystem.ForceKill();
        Assert.True(TrapCombatState.IsActiveCombat(_room.Room));
        _room.Room.CompleteSpawnReservation(awaited);
        Assert.False(TrapCombatState.IsActiveCombat(_room.Room));
    }

    sealed class TestTrap : Trap
    {
        public int Entered,
            Left,
            Armed;

        protected override void OnTrapTriggeredEnter(Character character) => Entered++;

        protected override void OnTrapTriggeredLeave(Character character) => Left++;

        protected override void OnArmed() => Armed++;
    }
}
