/*
 * Checks the things that stand on grid cells: how they wear down and break, block, rock when
 * struck, get pushed, come back from the pool and fall with linked neighbours. Most tests put a
 * feature on a small floor, act through its public calls or a key press, and then compare the
 * feature with what its cell says. Breaking has two modes: a plain one, and one inside the
 * teardown scope, used while a room goes, which differs in sound and in what is remembered. That
 * scope lasts as long as its using block.
 */
using Engine;
using Xunit;

public sealed class GridFeatureTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    public void Dispose() => _ground.Dispose();

    [Fact]
    public void A_pot_breaks_on_its_third_hit_whatever_the_damage()
    {
        GridFeature pot = _ground.Put(
            new GridFeature { breakType = BreakType.AttackBreakable, maxDurability = 3 },
            1,
            1
        );
        // The attachment belongs to the pot's cell and must go when the pot breaks.
        GridAttachment flower = _ground.Make(new GridAttachment());
        Assert.True(flower.Initialize(_ground[1, 1]));
        var told = new List<(int, int)>();
        int broken = 0;
        pot.OnDurabilityChanged += (now, most) => told.Add((now, most));
        pot.Broken += () => broken++;

        // Each hit takes one point, so 1, 500 and 0 damage all count the same: 3, 2, 1, 0.
        foreach (int damage in new[] { 1, 500, 0 })
        {
            // Before each hit the pot must still hold its cell, so it cannot break early.
            Assert.Same(pot, _ground[1, 1].GridEntity);
            pot.TakeDamage(new DamageInfo { DamageAmount = damage });
        }

        Assert.Equal([(2, 3), (1, 3), (0, 3)], told);
        Assert.Equal((1, false, false, false), (broken, pot.IsAlive, flower.IsAlive, _ground[1, 1].HasMainObject()));
        // Breaking what is already broken must not raise the event a second time.
        pot.BreakObstacle();
        Assert.Equal(1, broken);
    }

    [Theory]
    [InlineData("obstacle", 0.05f, "World_Wall_Hit")]
    [InlineData("lamp-post", 0.05f, "Knock_Metal")]
    [InlineData("obstacle", 0.9f, "World_Wall_Hit")]
    public void What_no_blow_breaks_rocks_with_a_knock(string thing, float heldSeconds, string sound)
    {
        GridFeature barrel = _ground.Put<GridFeature>(thing, 1, 2);
        _ground.Put<Player>("warrior", 1, 1);
        List<string?> heard = _ground.Listen();
        // Both a tap and a long press are tried; the held key must not move the barrel either.
        _ground.Press(Key.W, heldSeconds);
        // The sprite's angle leaves 0 while the thing rocks, which shows that the blow landed.
        _ground.StepUntil(() => barrel.Object.GetInChildren<Sprite>().Object.LocalAngle != 0, maxSeconds: 0.4f);
        Assert.Contains(sound, heard);
        // That says enough.
        Assert.Empty(_ground.FindAll<InGameMessageView>());
        _ground.Run(0.5f);
        // The rocking must end upright, with the thing still on its cell.
        Assert.Equal((0f, barrel), (barrel.Object.GetInChildren<Sprite>().Object.LocalAngle, _ground[1, 2].GridEntity));
    }

    /// <summary>
    /// A large piece stands on one cell, and solid ones fill the others. One further off is mere wall, and a trap in
    /// front of the piece is no part of it.
    /// </summary>
    [Theory]
    [InlineData("solid", 2, true)]
    [InlineData("solid", 0, false)]
    [InlineData("arrow-trap", 2, false)]
    public void A_large_piece_answers_wherever_it_is_struck(string struck, int row, bool isPartOfIt)
    {
        GridFeature piano = _ground.Put<GridFeature>("cell-piano", 3, 2);
        // The piano stands at (3, 2), so a solid at (2, 2) touches it and passes the blow on,
        // while one at (2, 0) does not.
        _ground.Put<GridFeature>(struck, 2, row);
        // The hero stands left of the struck piece, so his blow meets that and not the piano
        // itself.
        _ground.Put<Player>("warrior", 1, row);
        List<string?> heard = _ground.Listen();
        _ground.Press(Key.D);
        _ground.Run(0.1f);
        Assert.Equal(
            (isPartOfIt, isPartOfIt),
            (heard.Contains("Ring_Piano"), piano.Object.GetInChildren<Sprite>().Object.LocalAngle != 0)
        );
    }

    [Fact]
    public void One_that_comes_back_from_the_pool_is_whole_and_has_no_part_in_its_last_life()
    {
        GridFeature pot = _ground.Put(
            new GridFeature { breakType = BreakType.AttackBreakable, maxDurability = 2 },
            1,
            1
        );
        GridAttachment flower = _ground.Make(new GridAttachment());
        flower.Initialize(_ground[1, 1]);
        // A hit with default damage still costs a point, so the pot enters its next life worn from
        // 2 to 1.
        pot.TakeDamage(default);
        pot.GridClear();
        // The cell is cleared first, then the object starts again, and Initialize gives it a new
        // cell and full durability.
        pot.Object.BeginNextLife();
        Assert.True(pot.Initialize(_ground[2, 2]));
        Assert.Equal(2, pot.CurrentDurability);
        pot.BreakObstacle();
        // The flower hangs on the first cell. If the old tie had outlived the reset, breaking the
        // pot at (2, 2) would have taken it along.
        Assert.True(flower.IsAlive);
    }

    [Fact]
    public void The_hoard_of_the_golden_ghoul_is_his()
    {
        TresureBox box = _ground.Put<TresureBox>("treasure-box", 2, 1);
        Player hero = _ground.Put<Player>("warrior", 1, 1);
        _ground.Press(Key.D);
        _ground.Run(1);
        // After a second of trying, the hero is still on his cell and the box has neither moved
        // nor gone.
        Assert.Equal((_ground[1, 1], _ground[2, 1]), (hero.ThisGrid, box.ThisGrid));
    }

    [Theory]
    [InlineData(BreakType.SoftBreakable, true, false)]
    [InlineData(BreakType.AttackBreakable, true, true)]
    [InlineData(BreakType.UnBreakable, false, true)]
    [InlineData(BreakType.Interact, false, true)]
    public void Its_kind_says_what_can_break_and_what_blocks(BreakType kind, bool breaks, bool blocks)
    {
        // With no durability at all, a single hit decides between breaking and staying.
        GridFeature thing = _ground.Put(new GridFeature { breakType = kind, maxDurability = 0 }, 1, 1);
        // Breaking and blocking are separate: a soft thing can be broken and yet lets ground
        // movement through.
        Assert.Equal((breaks, blocks), (thing.IsHittable, thing.BlocksMovement(MovementType.Ground)));
        thing.TakeDamage(default);
        Assert.Equal(!breaks, thing.IsAlive);
    }

    [Fact]
    public void A_push_changes_the_cell_at_once_and_the_picture_later()
    {
        GridFeature box = _ground.Put(new GridFeature(), 1, 1);
        box.Object.Position = new(1, 1);
        Dummy walker = _ground.Put(new Dummy(), 0, 0);
        _ground.Put(new GridFeature(), 1, 2);
        _ground[1, 0].Reserve(walker);
        // In turn: no cell, its own, a diagonal one, one two steps away, an occupied one and a
        // reserved one.
        Grid?[] closed = [null, _ground[1, 1], _ground[2, 2], _ground[3, 1], _ground[1, 2], _ground[1, 0]];
        // The predicate really tries each push, so each must be refused and leave the box where it
        // is.
        Assert.DoesNotContain(closed, cell => box.PushMoveTo(cell, 0.5f));
        Assert.Same(_ground[1, 1], box.ThisGrid);

        Assert.True(box.PushMoveTo(_ground[2, 1], 0.5f));
        // The grid is changed in the call itself, so the old cell is free at once while the
        // picture has yet to start moving.
        Assert.Equal((box, null), (_ground[2, 1].GridEntity, _ground[1, 1].GridEntity));
        Assert.Equal((1f, true), (box.Object.Position.X, box.IsBeingPushed));
        // A little longer than the push of 0.5 seconds, so the end does not hang on a single step.
        _ground.Run(0.55f);
        Assert.Equal((2f, false), (box.Object.Position.X, box.IsBeingPushed));

        // The hero may leave the room meanwhile.
        Assert.True(box.PushMoveTo(_ground[3, 1], 0.5f));
        _ground.Run(0.1f);
        // Switching the object off in mid push must finish it: the picture jumps to the target
        // cell and the pushed state ends.
        box.Object.IsOn = false;
        Assert.Equal((3f, false), (box.Object.Position.X, box.IsBeingPushed));
    }

    [Fact]
    public void What_was_broken_stays_away_when_its_room_is_built_again()
    {
        KarmaManager karma = _ground.Manager<KarmaManager>();
        int noticed = 0;
        karma.OnDestructibleBroken += _ => noticed++;
        RoomController room = _ground.MakeRoom(RoomType.Combat);
        // The room needs a save entry, in which a break can be remembered.
        _ground.Find<StageManager>().FindOrCreateRoomSave(room.roomData);
        Urn Build(int x)
        {
            var urn = new SceneObject("urn", room.Object).Add(new Urn { breakType = BreakType.AttackBreakable });
            // Initialize reports success even for an urn that was broken before; that it is gone
            // shows in IsAlive.
            Assert.True(urn.Initialize(_ground[x, 0]));
            return urn;
        }

        // A break within the teardown scope is not remembered, so the urn stands again when built
        // anew at the same cell.
        using (GridFeature.BeginTeardownBreakScope())
            Build(1).BreakObstacle();
        Assert.True(Build(1).IsAlive);
        // A plain break is remembered, so the next urn at that cell goes at once and leaves the
        // cell free.
        Build(2).BreakObstacle();
        Assert.False(Build(2).IsAlive);
        Assert.Equal((2, false), (noticed, _ground[2, 0].HasMainObject()));
    }

    [Theory]
    [InlineData("breakable-wall", true)]
    [InlineData("skull-pile", true)]
    [InlineData("golden-pot", false)]
    public void Only_pots_make_no_sound_when_their_room_goes(string thing, bool isHeard)
    {
        _ground.Run(1);
        SoundClip before = _ground.Find<SoundManager>().NewestSfx;
        using (GridFeature.BeginTeardownBreakScope())
            _ground.Put<GridFeature>(thing, 1, 1).BreakObstacle();
        // In the teardown scope the newest sound changes for walls and skulls but stays the same
        // for the pot.
        Assert.Equal(isHeard, _ground.Find<SoundManager>().NewestSfx != before);
        // Outside the scope the pot must sound too, which shows that its silence came from the
        // scope.
        _ground.Put<GridFeature>(thing, 1, 1).BreakObstacle();
        Assert.NotSame(before, _ground.Find<SoundManager>().NewestSfx);
    }

    [Theory]
    [InlineData(ReactionType.ChainReaction, 1)]
    [InlineData(ReactionType.BreakOnLastLink, 3)]
    [InlineData(ReactionType.None, int.MaxValue)]
    public void A_linked_wall_falls_with_its_neighbours(ReactionType reaction, int neededNeighbours)
    {
        // The link sits on the same object as the wall, so a test can fetch it from the wall.
        GridFeature Wall(int x, int y, ReactionType kind) =>
            _ground.Put(new GridFeature(), x, y, new StructuralLink { reactionType = kind });
        // The neighbours react to nothing themselves, so what falls besides the one broken by hand
        // is the middle wall.
        GridFeature middle = Wall(1, 1, reaction);
        GridFeature[] neighbours =
        [
            Wall(1, 2, ReactionType.None),
            Wall(1, 0, ReactionType.None),
            Wall(0, 1, ReactionType.None),
        ];
        // A neighbour that is found again still counts once.
        for (int times = 0; times < 2; times++)
            middle.Object.Get<StructuralLink>().FindAndRegisterLinks();
        foreach (GridFeature wall in neighbours)
            wall.Object.Get<StructuralLink>().FindAndRegisterLinks();

        for (int fallen = 1; fallen <= neighbours.Length; fallen++)
        {
            neighbours[fallen - 1].BreakObstacle();
            // A chain reaction fells the middle with the first neighbour, the last-link kind with
            // the third, and none of them with int.MaxValue. For the last-link kind, the doubled
            // registration must not keep it standing after three.
            Assert.Equal(fallen < neededNeighbours, middle.IsAlive);
        }
    }

    [Fact]
    public void Linked_walls_do_not_break_when_their_room_ends()
    {
        RoomController room = _ground.Make(new RoomController());
        int broken = 0;
        StructuralLink[] links = [.. Enumerable.Range(0, 3).Select(Build)];
        // Links are registered once all three walls stand, so each can find its neighbours.
        foreach (StructuralLink link in links)
            link.FindAndRegisterLinks();
        // One real break would spread along the row of chain-reacting walls, so the count must
        // stay 0 when they are destroyed with their room.
        room.Object.Destroy();
        Assert.Equal(0, broken);

        StructuralLink Build(int x)
        {
            var place = new SceneObject("wall", room.Object);
            GridFeature wall = place.Add(new GridFeature());
            wall.Broken += () => broken++;
            Assert.True(wall.Initialize(_ground[x, 0]));
            return place.Add(new StructuralLink { reactionType = ReactionType.ChainReaction });
        }
    }

    /// <summary>
    /// A feature with a source type of its own, for the test in which a break has to outlast the
    /// object.
    /// </summary>
    sealed class Urn : GridFeature
    {
        protected override string? ConsumedSourceType => "urn";
    }
}
