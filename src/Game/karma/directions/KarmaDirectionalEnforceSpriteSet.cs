using Engine;

/// <summary>How the pad shows the direction that is the better one.</summary>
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
