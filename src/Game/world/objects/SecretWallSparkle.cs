using Engine;

/// <summary>Light in the cracks of a wall: something waits behind it. Not every such wall gives itself away.</summary>
public sealed class SecretWallSparkle : GridAttachment
{
    public Particles? sparkleParticles;
    public SortingOrder sortOrderOverride = SortingOrder.OverFeature;
    public int orderOffset = -1;
    public float sparkleActiveChance = 0.5f;

    public override bool Initialize(Grid? grid)
    {
        if (!base.Initialize(grid)) return false;
        if (sparkleParticles is not null) sparkleParticles.Object.IsOn = Game.Of<IChance>().Part() < sparkleActiveChance;
        return true;
    }

    public override void UpdateSortingOrder()
    {
        base.UpdateSortingOrder();
        if (sparkleParticles is not null && Host is { IsAlive: true, ThisGrid: { } grid }) sparkleParticles.order = sortOrderOverride.InRow(grid.y) + orderOffset;
    }
}
