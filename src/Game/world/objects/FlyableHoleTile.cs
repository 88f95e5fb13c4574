/// <summary>A pit that only flyers cross.</summary>
public sealed class FlyableHoleTile : GridTile
{
    public override bool IsWalkable => false;
}
