using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>
/// Light in the cracks of a wall: something unseen waits behind it. Not every such wall gives itself away.
/// </summary>
public sealed class SecretWallSparkle : GridAttachment
{
    public required Particles sparkleParticles;
    public SortingOrder sortOrderOverride = SortingOrder.OverFeature;
    public int orderOffset = -1;
    public float sparkleActiveChance = 0.5f;

    RoomController? _room;

    public override bool Initialize([NotNullWhen(true)] Grid? grid)
    {
        if (!base.Initialize(grid))
            return false;
        _room = Object.GetInParents<RoomController>(alsoInactive: true);
        // Chance decides the same each time that this run builds the room.
        IChance chance = RoomRngKeyUtility.CreateDeterministicTileRandom(
            _room?.roomData,
            "wall_sparkle",
            grid.pos
        );
        sparkleParticles.Object.IsOn = chance.NextDouble() < sparkleActiveChance;
        return true;
    }

    public override void UpdateSortingOrder()
    {
        base.UpdateSortingOrder();
        if (Host is { IsAlive: true, ThisGrid: { } grid })
            sparkleParticles.order = sortOrderOverride.InRow(grid.y) + orderOffset;
    }

    protected override void Started()
    {
        if (_room is null)
            return;
        _room.onSecretEntranceOpened += GoOut;
        GoOut();
    }

    protected override void Destroyed()
    {
        if (_room is not null)
            _room.onSecretEntranceOpened -= GoOut;
    }

    /// <summary>Once the pocket was found through another wall, this one would only cost a pickaxe.</summary>
    void GoOut()
    {
        if (Grid.Sides.Any(IsFound))
            sparkleParticles.Object.IsOn = false;
    }

    bool IsFound(Vector2Int side) =>
        ThisGrid is { } cell
        && GridRepository.Instance.GetGridAt(cell.pos + side) is { } beside
        && _room is { } room
        && room.IsInSecretZone(beside)
        && !room.IsClosedSecretZone(beside);
}
