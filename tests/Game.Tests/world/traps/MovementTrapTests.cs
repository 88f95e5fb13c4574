/*
 * Tests the traps that change how somebody moves: slime, which holds its victim for one move, and
 * ice, which carries him on. Most tests put such a trap next to the hero at (4, 4), send him onto
 * it and compare the cell he ends on with the state of the trap. The ice tests build a TrapRoom of
 * their own, because the kind of hero is fixed when the room is made. Pooled slime and enemies
 * come back as the same objects, so several tests check what such an object still remembers.
 */
using Engine;
using Xunit;

public sealed class MovementTrapTests : IDisposable
{
    readonly TrapRoom _room = new();

    public void Dispose() => _room.Dispose();

    [Fact]
    public void Slime_holds_the_hero_for_one_move_and_is_gone()
    {
        _room.Put<SlimeTrap>("slime-pool", 3, 4);
        _room.WalkTo(3, 4);
        float farthest = 0;
        _room.Hero.Direction = Direction.Left;
        // WalkTo would run on until he is idle again; starting the move directly lets the loop
        // watch each step of the failed attempt.
        _room.Hero.PerformMoveAction(_room.Driver[2, 4]);
        for (int step = 0; step < 60; step++)
        {
            _room.Driver.Step();
            // Left is negative, so the minimum is how far his body leaned out of the cell while he
            // himself stayed on it.
            farthest = Math.Min(farthest, _room.Hero.ChildTransform.LocalPosition.X);
        }
        // He is seen to try.
        Assert.InRange(farthest, -0.3f, -0.1f);
        Assert.Same(_room.Driver[3, 4], _room.Hero.ThisGrid);
        Assert.False(_room.Driver[3, 4].HasCovers);
        // The first attempt has used up the slime, so the same move now succeeds.
        _room.WalkTo(2, 4);
        Assert.Same(_room.Driver[2, 4], _room.Hero.ThisGrid);
    }

    /// <summary>Slime out of which he was thrown still lies there, and has nothing to do with him any more.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Whoever_has_dashed_or_was_thrown_out_of_slime_is_free(bool dashes)
    {
        SlimeTrap slime = _room.Put<SlimeTrap>("slime-pool", 3, 4);
        _room.WalkTo(3, 4);
        if (dashes)
            _room.Driver.Press(Key.D, 1.2f);
        else
            _room.Hero.MoveSystem.PushMoveTo(_room.Driver[6, 4]);
        _room.Driver.Run(1.2f);
        Assert.Same(_room.Driver[6, 4], _room.Hero.ThisGrid);
        _room.WalkTo(6, 5);
        // The first walk after leaving must succeed in both cases. A dash uses the slime up, while
        // a push leaves it lying on (3, 4).
        Assert.Equal((_room.Driver[6, 5], !dashes), (_room.Hero.ThisGrid, slime.IsActive));
    }

    /// <summary>Enemies are held only while they are charmed.</summary>
    [Fact]
    public void Slime_stays_when_the_next_one_in_the_body_of_a_fallen_victim_walks_elsewhere()
    {
        SlimeTrap slime = _room.Put<SlimeTrap>("slime-pool", 1, 1);
        Enemy victim = _room.Driver.Put<Enemy>("ghoul", 1, 2);
        victim.SetAIEnabled(false);
        victim.ConditionHandler.AddEffectUntilRemoved(StatusType.Charm, 0, _room.Hero, this);
        Assert.True(victim.PerformMoveAction(_room.Driver[1, 1]));
        // He has to be stuck when he dies, or there would be nothing that could pass on to the
        // next user of the body.
        _room.Driver.StepUntil(() => victim.MoveSystem.IsSticky, maxSeconds: 2);
        victim.HealthSystem.ForceKill();
        _room.Driver.StepUntil(() => !victim.Object.IsActive, maxSeconds: 5);

        Enemy next = _room.Driver.Put<Enemy>("ghoul", 6, 2);
        // The pool must return the same body, or the free walk below would prove nothing.
        Assert.Same(victim, next);
        next.SetAIEnabled(false);
        Assert.True(next.PerformMoveAction(_room.Driver[6, 1]));
        _room.Driver.Run(0.5f);
        // The newcomer reaches his cell at the first try, and the slime at (1, 1) is not used up
        // by a step taken elsewhere.
        Assert.Equal((true, _room.Driver[6, 1]), (slime.IsActive, next.ThisGrid));
    }

    /// <summary>Players who stuck in it believed that it took their health.</summary>
    [Fact]
    public void Slime_says_that_it_does_not_hurt()
    {
        _room.Driver.Open<PopupCanvasManager>();
        Text words = _room.Driver.Open<FixedCanvasManager>().panels.battlePanelRoot.firstNote;
        SlimeTrap slime = _room.Put<SlimeTrap>("slime-pool", 3, 4);
        _room.WalkTo(3, 4);
        _room.Driver.StepUntil(() => words.IsActive, 1);
        Assert.Equal(
            ("<sprite=tiles/slime-pool> 점액: 아프진 않지만 한 걸음을 붙잡습니다!", 0),
            (words.Value, _room.Hits)
        );
        // Whoever leaves before he could read it reads it in the next room, also of the same slime from the pool.
        slime.ReleaseToPool();
        GameManager.Instance.CurrentRoom = _room.Driver.MakeRoom(RoomType.CombatNoSecret);
        _room.Driver.Run(0.3f);
        Assert.False(words.IsActive);
        // The hero still stands on (3, 4), next to the new place, so the words come back without
        // his stepping into it.
        Assert.Same(slime, _room.Put<SlimeTrap>("slime-pool", 3, 5));
        _room.Driver.StepUntil(() => words.IsActive, 1);
    }

    [Fact]
    public void Only_slime_that_was_placed_in_play_is_taken_away()
    {
        _room.Put<SlimeTrap>("slime-pool", 3, 4);
        // Copied straight from the template and not taken from the pool, unlike the slime that Put
        // has laid on (3, 4).
        SlimeTrap built = _room
            .Driver.Content.Get<Template>("slime-pool")
            .Copy(_room.Room.Object, new(2, 2))
            .Get<SlimeTrap>();
        Assert.True(built.Initialize(_room.Driver[2, 2]));
        SlimeTrap.ReleaseAllActivePooledInstances();
        Assert.Equal((false, true), (_room.Driver[3, 4].HasCovers, _room.Driver[2, 2].HasCovers));
    }

    /// <summary>
    /// A barrier of 0 means none. The warrior enters at 3 and slides over 2 and 1 to the free cell
    /// 0; with something solid on 2 he stops at 3. Niv stops at 3 without any barrier, so the ice
    /// does not carry this hero.
    /// </summary>
    [Theory]
    [InlineData("warrior", 0, 0)]
    [InlineData("warrior", 2, 3)]
    [InlineData("niv", 0, 3)]
    public void Ice_carries_on_to_the_first_cell_without_it_or_to_what_stands_in_the_way(
        string hero,
        int barrier,
        int ends
    )
    {
        using var room = new TrapRoom(hero);
        for (int x = 1; x <= 3; x++)
            room.Put<IceTrap>("ice", x, 4);
        if (barrier > 0)
            room.Driver.Put<GridFeature>("solid", barrier, 4);
        room.Hero.PerformMoveAction(room.Driver[3, 4]);
        room.Hero.Direction = Direction.Left;
        room.Driver.Run(2);
        // Both movement flags must be cleared at the end, whether or not there was a slide.
        Assert.Equal(
            (ends, false, false),
            (room.Hero.ThisGrid.x, room.Hero.MoveSystem.isIceSlipping, room.Hero.MoveSystem.noJumpFlag)
        );
    }

    /// <summary>A foe has pushed her there, and the key goes up before she stands again.</summary>
    [Fact]
    public void Ice_ends_the_arrows_of_whoever_is_pushed_onto_it()
    {
        using var room = new TrapRoom("archer");
        for (int x = 1; x <= 3; x++)
            room.Put<IceTrap>("ice", x, 4);
        room.Driver.KeyDown(Key.D);
        room.Driver.StepUntil(() => room.Hero.IsHoldChannelActive, maxSeconds: 1);
        room.Hero.MoveSystem.PushMoveTo(room.Driver[3, 4]);
        room.Driver.StepUntil(() => room.Hero.MoveSystem.isIceSlipping, maxSeconds: 1);
        // The key is released in the middle of the slide. The channel must not outlive the slide
        // because that moment was missed.
        room.Driver.KeyUp(Key.D);
        room.Driver.StepUntil(() => !room.Hero.MoveSystem.isIceSlipping, maxSeconds: 3);
        room.Driver.Run(0.1f);
        Assert.False(room.Hero.IsHoldChannelActive);
    }
}
