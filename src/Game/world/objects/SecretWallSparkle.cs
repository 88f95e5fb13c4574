using System.Diagnostics.CodeAnalysis;
using Engine;

/// <summary>Light in the cracks of a wall: something waits behind it. Not every such wall gives itself away.</summary>
public sealed class SecretWallSparkle : GridAttachment
{
    public required Particles sparkleParticles;
    public SortingOrder sortOrderOverride = SortingOrder.OverFeature;
    public int orderOffset = -1;
    public float sparkleActiveChance = 0.5f;

    public override bool Initialize([NotNullWhen(true)] Grid? grid)
    {
        if (!base.Initialize(grid))
            return false;
        // Chance decides the same each time that this run builds the room.
        IChance chance = RoomRngKeyUtility.CreateDeterministicTileRandom(
            Object.GetInParents<RoomController>(alsoInactive: true)?.roomData,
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
}
