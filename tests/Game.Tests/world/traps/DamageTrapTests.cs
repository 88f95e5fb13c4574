/*
 * Tests the traps that hurt: spikes, falling stones, jerries and lava. Each test case gets its own
 * TrapRoom, with a warrior at (4, 4) and a foe at (8, 8) who keeps the fight going. Traps are put
 * on cells, WalkTo moves the hero, Run lets game time pass, and Hits counts the blows that reached
 * him, blocked ones included. Killing the foe or leaving the Active phase ends the fight, which
 * quiets spikes and jerries but not lava.
 */
using Engine;
using Xunit;

public sealed class DamageTrapTests : IDisposable
{
    readonly TrapRoom _room = new();

    public void Dispose() => _room.Dispose();

    [Fact]
    public void Spikes_strike_in_their_rhythm_and_sleep_while_nobody_fights()
    {
        _room.Put<TrapSpike>("spikes", 4, 4);
        // Flying does not spare him: the hits below are counted although he never touches the
        // ground.
        _room.Hero.MoveSystem.moveType = MovementType.Flying;
        _room.Driver.Run(1.85f);
        Assert.Equal(0, _room.Hits);
        GameManager.Instance.SetRoomPhase(GameManager.RoomPhase.Entry);
        _room.Driver.Run(5);
        Assert.Equal(0, _room.Hits);
        GameManager.Instance.SetRoomPhase(GameManager.RoomPhase.Active);
        // The five seconds outside the fight do not count, but the 1.85 before them do: 1.85 +
        // 0.15 makes 2 seconds of fighting, and the first strike falls in that last stretch.
        _room.Driver.Run(0.15f);
        Assert.Equal(1, _room.Hits);
        _room.Driver.Run(1.95f * 4);
        Assert.Equal(5, _room.Hits);
    }

    /// <summary>
    /// Whoever stays is hit once, and whoever steps off in time is not hit. Both then come back to
    /// the cell and wait as long again, and the unchanged count shows that the stone does not fall
    /// a second time.
    /// </summary>
    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 0)]
    public void A_stone_falls_once_a_second_after_the_step(bool steps, int hits)
    {
        _room.Put<TrapFallingStone>("stone-mark", 3, 4);
        _room.WalkTo(3, 4);
        if (steps)
            _room.WalkTo(2, 4);
        _room.Driver.Run(1.1f);
        Assert.Equal(hits, _room.Hits);
        if (!steps)
            _room.WalkTo(2, 4);
        _room.WalkTo(3, 4);
        _room.Driver.Run(1.1f);
        Assert.Equal(hits, _room.Hits);
    }

    [Fact]
    public void A_jerry_ticks_when_the_hero_comes_next_to_it_and_is_gone_after_its_blast()
    {
        TrapJerry jerry = _room.Put<TrapJerry>("jerry", 2, 2);
        _room.Driver.Run(0.5f);
        Assert.False(jerry.HasBeenTriggered);
        // During a transition even a neighbouring hero does not wake it. From (3, 3) he touches
        // (2, 2) by a corner, so once the flag is cleared it ticks without another step of his.
        GameManager.Instance.onTransition = true;
        _room.WalkTo(3, 4);
        _room.WalkTo(3, 3);
        Assert.False(jerry.HasBeenTriggered);
        GameManager.Instance.onTransition = false;
        _room.Driver.Run(1.2f);
        Assert.Equal(1, _room.Hits);
        Assert.False(_room.Driver[2, 2].HasCovers);
    }

    /// <summary>The same jerry comes back from the pool with its usual strength.</summary>
    [Fact]
    public void The_blast_of_a_jerry_takes_a_part_of_the_heros_health()
    {
        TrapJerry jerry = _room.Put<TrapJerry>("jerry", 7, 7);
        jerry.SetMaxHpFraction(0.25f);
        Assert.Equal(0.25f * _room.Hero.MaxHp, jerry.ComputeDamage());
        Pool.Return(jerry.Object);
        TrapJerry next = _room.Put<TrapJerry>("jerry", 7, 1);
        // Unless the pool hands out the very same object, the usual 0.1 below would not show that
        // the 0.25 was reset.
        Assert.Same(jerry, next);
        Assert.Equal(0.1f * _room.Hero.MaxHp, next.ComputeDamage());
    }

    /// <summary>Players took it for a thing to break, or to take.</summary>
    [Theory]
    [InlineData(true, "<sprite=props/jerry> 폭탄: 가까이 가면 깨어나 곧 터집니다!")]
    [InlineData(false, "<sprite=props/jerry> 폭탄: 싸울 때만 터집니다!")]
    public void A_sleeping_jerry_is_explained(bool isFighting, string about)
    {
        if (!isFighting)
            _room.Foe.HealthSystem.ForceKill();
        _room.Driver.Open<PopupCanvasManager>();
        Text words = _room.Driver.Open<FixedCanvasManager>().panels.battlePanelRoot.firstNote;
        // Three cells away from the hero, so it is explained without being woken.
        TrapJerry jerry = _room.Put<TrapJerry>("jerry", 7, 1);
        _room.Driver.StepUntil(() => words.IsActive, 4);
        Assert.Equal((about, false), (words.Value, jerry.HasBeenTriggered));
    }

    /// <summary>As keys would lead him, but not without need.</summary>
    [Theory]
    [InlineData(true, null, 1)]
    [InlineData(false, null, 1)]
    [InlineData(false, 3, 3)]
    [InlineData(false, 8, 1)]
    public void A_click_leads_over_sleeping_jerries_unless_there_is_a_short_way_around(
        bool isFighting,
        int? gap,
        int crossed
    )
    {
        if (!isFighting)
            _room.Foe.HealthSystem.ForceKill();
        _room.Driver.Open<FixedCanvasManager>();
        _room.Hero.TeleportToGrid(_room.Driver[1, 4]);
        // A null gap differs from each x, so the row is then closed. The pattern skips columns
        // where the ground has no cell or an unwalkable one.
        for (int x = -20; x < 20; x++)
            if (x != gap && GridRepository.Instance.GetGridAt(x, 6) is { IsWalkable: true })
                _room.Put<TrapJerry>("jerry", x, 6);
        var steps = new List<Vector2Int>();
        // Subscribed after the teleport, so the list holds just the steps of the walk.
        _room.Hero.MoveSystem.OnMoveStart += (_, cell) => steps.Add(cell.pos);
        _room.Driver.Run(1);
        _room.Driver.Tap(_room.Driver.Game.Drawing.Camera.ToCanvas(new(1, 8)), finger: InputEvent.Mouse);
        _room.Driver.Run(4);
        Assert.Equal((new Vector2Int(1, 8), 0), (_room.Hero.ThisGrid.pos, _room.Hits));
        // Row 6 must be entered exactly once. From column 1, a gap at 3 is two columns aside and
        // gets used; a gap at 8 is seven aside, so he walks straight over the jerry at (1, 6).
        Assert.Equal(crossed, Assert.Single(steps, step => step.y == 6).x);
    }

    [Fact]
    public void A_jerry_calms_down_with_the_fight_and_so_do_the_cells_around_it()
    {
        TrapJerry jerry = _room.Put<TrapJerry>("jerry", 3, 3);
        _room.Driver.Run(0.3f);
        // The jerry's own cell and its eight neighbours, the hero's at (4, 4) among them.
        Assert.Equal(9, Marked());
        _room.Foe.HealthSystem.ForceKill();
        _room.Driver.Run(0.1f);
        Assert.Equal(0, Marked());
        _room.Driver.Run(1);
        Assert.Equal((0, true), (_room.Hits, jerry.IsAlive));

        int Marked() => _room.Driver.FindAll<DangerArea>().Count;
    }

    [Fact]
    public void Lava_burns_at_once_and_every_second_also_after_the_fight()
    {
        _room.Foe.HealthSystem.ForceKill();
        _room.Put<TrapLava>("lava", 3, 4);
        _room.WalkTo(3, 4);
        Assert.Equal(1, _room.Hits);
        // He hides it, so it flares up.
        Assert.Contains(_room.Driver.FindAll<AutoReturnToPool>(), static flames => flames.Object.Name == "FireBurst");
        _room.Driver.Run(2.1f);
        // One burn on arrival and two more in 2.1 seconds make three.
        Assert.Equal((3, true), (_room.Hits, Red.LiesOn(_room.Driver[3, 4])));
        _room.WalkTo(2, 4);
        Assert.False(Red.LiesOn(_room.Driver[3, 4]));
        _room.Driver.Run(2);
        Assert.Equal(3, _room.Hits);
    }
}
