/*
 * Pins the rules of a single cell: who may pass or stay on it, which blocker it reports, and how
 * cell and occupant refer to each other while things are put, moved, cleared, destroyed or reused.
 * Most tests build up one cell of a 5 by 5 floor step by step, so the order of their lines
 * matters. The last test leaves that floor and looks cells up through the repository, including a
 * second world laid out at an offset.
 */
using Xunit;

public sealed class GridTests : IDisposable
{
    readonly GameDriver _ground = GameDriver.Start("ground").LayFloor(5, 5);

    public void Dispose() => _ground.Dispose();

    [Theory]
    [InlineData(MovementType.Ground, true, false, false)]
    [InlineData(MovementType.SlideGround, true, false, false)]
    [InlineData(MovementType.Flying, true, true, false)]
    [InlineData(MovementType.SlideFlying, true, true, false)]
    [InlineData(MovementType.FlyingOnly, false, true, false)]
    [InlineData(MovementType.SlideFlyingOnly, false, true, false)]
    public void Each_movement_has_its_own_ground(MovementType moveType, bool floor, bool pit, bool nothing)
    {
        // The old tile is cleared first so that the hole takes its place; cell 2,0 is cleared and
        // gets no new tile, which makes it the case of nothing at all.
        _ground[1, 0].GridTile.GridClear();
        _ground.Put(new FlyableHoleTile(), 1, 0);
        _ground[2, 0].GridTile.GridClear();
        Assert.Equal(
            (floor, pit, nothing),
            (_ground[0, 0].IsPassable(moveType), _ground[1, 0].IsPassable(moveType), _ground[2, 0].IsPassable(moveType))
        );
        // Without a tile the answer is EmptyHole for each movement type, flying included.
        Assert.Equal(TileCheckResult.EmptyHole, _ground[2, 0].CheckTileState(moveType).Result);
    }

    [Fact]
    public void What_blocks_a_step_is_found_in_its_order()
    {
        // Blockers are added so that each new one outranks those already there: a plain cover, a
        // cover to interact with, a reservation, then a breakable feature. The result also names
        // the culprit, except for the plain cover.
        Grid cell = _ground[1, 1];
        Dummy walker = _ground.Put(new Dummy(), 0, 0);
        Assert.Equal(new(TileCheckResult.Passable), cell.CheckTileState(MovementType.Ground));

        Lid lid = _ground.Put(new Lid(), 1, 1);
        Assert.Equal(new(TileCheckResult.BlockedByImpassable), cell.CheckTileState(MovementType.Ground));
        Door door = _ground.Put(new Door(), 1, 1);
        Assert.Equal(new(TileCheckResult.BlockedByInteract, door), cell.CheckTileState(MovementType.Ground));
        Assert.False(cell.IsWalkable);

        // A reservation succeeds although two covers block the cell.
        Assert.True(cell.Reserve(walker));
        Assert.Equal(new(TileCheckResult.BlockedByReserved, walker), cell.CheckTileState(MovementType.Ground));

        GridFeature pot = _ground.Put(new GridFeature { breakType = BreakType.AttackBreakable }, 1, 1);
        Assert.Equal(new(TileCheckResult.BlockedByAttackBreakable, pot), cell.CheckTileState(MovementType.Ground));
        // The pot must go before the walker can take the cell; the walker's own reservation does
        // not stop it, and the report now names it as a character.
        pot.GridClear();
        _ground.Put(walker, 1, 1);
        Assert.Equal(new(TileCheckResult.BlockedByCharacter, walker), cell.CheckTileState(MovementType.Ground));
        // Covers stay through all of this, in the order they were put.
        Assert.Equal([lid, door], cell.GridCovers);
    }

    /// <summary>Whoever looks for a way asks each cell.</summary>
    [Fact]
    public void To_ask_a_cell_what_lies_there_costs_no_memory()
    {
        Grid empty = _ground[1, 1],
            full = _ground[2, 2];
        _ground.Put(new Lid(), 2, 2);
        _ground.Put(new Door(), 2, 2);
        // Each chain can only end this way if all three properties are read: || goes on while they
        // are false, && while they are true.
        Assert.Equal(0, Garbage.Of(() => Assert.False(empty.IsTrapped || empty.IsDoorway || empty.HasCovers)));
        Assert.Equal(0, Garbage.Of(() => Assert.True(!full.IsTrapped && !full.IsDoorway && full.HasCovers)));
    }

    [Fact]
    public void A_reservation_ends_with_its_holder()
    {
        Grid cell = _ground[1, 1];
        Dummy first = _ground.Put(new Dummy(), 0, 0),
            second = _ground.Put(new Dummy(), 1, 0);
        // Reserving again is allowed to the holder, and a release by somebody else changes
        // nothing.
        Assert.True(cell.Reserve(first) && cell.Reserve(first));
        Assert.False(cell.Reserve(second));
        cell.ReleaseReservation(second);
        Assert.True(cell.IsOccupiable(first));
        Assert.False(cell.IsOccupiable(second));

        // Destroying the holder frees both the cell it reserved and the one it stood on.
        first.Object.Destroy();
        Assert.True(cell.IsOccupiable(second));
        Assert.False(_ground[0, 0].HasMainObject());

        // A character that comes back from the pool has forgotten where it stood.
        second.Object.BeginNextLife();
        Assert.False(_ground[1, 0].HasMainObject());
    }

    [Fact]
    public void Something_that_can_be_walked_through_still_takes_its_cell()
    {
        _ground.Put(new GridFeature { breakType = BreakType.SoftBreakable }, 1, 1);
        Dummy walker = _ground.Put(new Dummy(), 0, 0);
        // Passing and staying are separate questions: a soft breakable lets a walker through, yet
        // it cannot end its move there, and SetGrid reports that with false.
        Assert.True(_ground[1, 1].IsPassable(MovementType.Ground, walker));
        Assert.False(_ground[1, 1].IsOccupiable(walker));
        Assert.False(walker.SetGrid(_ground[1, 1]));
    }

    [Fact]
    public void A_thing_and_its_cell_always_know_each_other()
    {
        Grid cell = _ground[2, 3];
        Dummy one = _ground.Put(new Dummy(), 2, 3);
        // After the first placement PrevGrid is the cell itself, not null.
        Assert.Equal((new Vector2Int(2, 3), cell, cell), (one.GridPosition, one.ThisGrid, one.PrevGrid));
        // Setting the cell it already has is no move and returns false.
        Assert.False(one.SetGrid(cell));
        Assert.True(one.SetGrid(_ground[2, 4]));
        // After a move the old cell still holds the character, and GridPosition and PrevGrid still
        // point there. GridClear then empties both cells.
        Assert.Equal((new Vector2Int(2, 3), cell, one), (one.GridPosition, one.PrevGrid, cell.GridEntity));
        one.GridClear();
        Assert.False(cell.HasMainObject() || _ground[2, 4].HasMainObject());

        Lid lid = _ground.Put(new Lid(), 2, 3);
        Assert.False(lid.SetGrid(cell));
        lid.GridClear();
        // A cleared cover forgets ThisGrid but keeps PrevGrid.
        Assert.Equal((null, cell, 0), (lid.ThisGrid, lid.PrevGrid, cell.GridCovers.Count));

        GridTile tile = cell.GridTile;
        tile.GridClear();
        // With a tile only the cell lets go; the tile still knows where it lay.
        Assert.Equal((cell, null), (tile.ThisGrid, cell.GridTile));
    }

    [Fact]
    public void Cells_are_found_by_place_and_side_in_both_worlds()
    {
        GridRepository cells = GridRepository.Instance;
        // The results fit cutting off the fraction toward zero: -0.5 becomes 0 and 2.7 becomes 2,
        // while -1.2 becomes -1 and lies off the floor.
        Assert.Same(_ground[0, 2], cells.GetGridAt(new System.Numerics.Vector3(-0.5f, 2.7f, 0)));
        Assert.Null(cells.GetGridAt(new System.Numerics.Vector3(-1.2f, 0, 0)));
        // Left of somebody who faces right is up, so two steps from 11 end on 13.
        Assert.Same(_ground[1, 3], cells.GetGridFrom(_ground[1, 1], Direction.Right, LocalDirection.Left, 2));
        // A diagonal gives back the start cell instead of null.
        Assert.Same(_ground[1, 1], cells.GetGridInDirection(_ground[1, 1], Direction.UpLeft));

        // The array comes in empty and is filled with cells whose positions start at 100,0. They
        // are found by that position once the context is switched, though IsInBounds denies it,
        // and are gone after the clear.
        cells.InitializeSideSandbox(new Grid?[3, 3], new(100, 0));
        cells.SetActiveContext(GridContextType.SideSandbox);
        Assert.Equal(new Vector2Int(100, 0), cells.GetGridAt(100, 0)?.pos);
        Assert.False(cells.IsInBounds(100, 0));
        cells.ClearSideSandbox();
        Assert.Null(cells.GetGridAt(100, 0));
    }

    sealed class Lid : GridCover
    {
        public override bool BlocksMovement(MovementType moveType) => true;

        public override void OnCharacterEnter(Character character) { }

        public override void OnCharacterLeave(Character character) { }
    }

    /// <summary>
    /// Differs from the lid only by being interactable, which is what turns BlockedByImpassable
    /// into BlockedByInteract.
    /// </summary>
    sealed class Door : GridCover, IInteractable
    {
        public override bool BlocksMovement(MovementType moveType) => true;

        public override void OnCharacterEnter(Character character) { }

        public override void OnCharacterLeave(Character character) { }

        public void Interact(Player player) { }
    }
}
