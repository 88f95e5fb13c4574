using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// Light in the cracks of a wall, which tells that something is hidden behind it. Not every such wall has it.
/// </summary>
public sealed class SecretWallSparkle : GridAttachment
{
    public required Particles sparkleParticles;
    public SortingOrder sortOrderOverride = SortingOrder.OverFeature;
    public int orderOffset = -1;
    public float sparkleActiveChance = 0.5f;

    RoomController _room = null!; // Initialize sets both, or destroys the object.
    Vector2Int _wall;

    public override bool Initialize([NotNullWhen(true)] Grid? grid)
    {
        if (!base.Initialize(grid))
            return false;
        _room = Object.NeedInParents<RoomController>();
        _wall = grid.pos;
        // Within one run the result is the same each time that the room is built.
        IChance chance = RoomRngKeyUtility.CreateDeterministicTileRandom(_room.roomData, "wall_sparkle", grid.pos);
        sparkleParticles.Object.IsOn = chance.NextDouble() < sparkleActiveChance;
        return true;
    }

    public override void UpdateSortingOrder()
    {
        base.UpdateSortingOrder();
        if (Host is { ThisGrid: { } grid })
            sparkleParticles.order = sortOrderOverride.InRow(grid.y) + orderOffset;
    }

    protected override void Started()
    {
        _room.onSecretEntranceOpened += GoOut;
        GoOut();
    }

    protected override void Destroyed()
    {
        if (Host is not null)
            _room.onSecretEntranceOpened -= GoOut;
    }

    /// <summary>
    /// When the pocket behind it was found through another wall, breaking this one would only waste a pickaxe.
    /// </summary>
    void GoOut()
    {
        if (Grid.Sides.Any(side => IsFound(_room, _wall + side)))
            sparkleParticles.Object.IsOn = false;
    }

    static bool IsFound(RoomController room, Vector2Int place)
    {
        Grid? cell = GridRepository.Instance.GetGridAt(room.roomData.GridContext, place);
        return room.IsInSecretZone(cell) && !room.IsClosedSecretZone(cell);
    }
}
