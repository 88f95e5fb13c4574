using Engine;

/// <summary>The pictures by which the pad shows the direction in which normal attacks hurt more.</summary>
public sealed class KarmaDirectionalEnforceSpriteSet : ContentRecord
{
    public Picture? up,
        down,
        left,
        right;

    public Picture? GetSprite(Direction direction) =>
        direction switch
        {
            Direction.Up => up,
            Direction.Down => down,
            Direction.Left => left,
            Direction.Right => right,
            _ => null,
        };
}
