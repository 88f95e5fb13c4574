/// <summary>
/// A lane, and the direction in which the hero strikes along it. In this order, the opposite lane is always two places
/// further on.
/// </summary>
public enum MoonCollectDirection
{
    Up,
    Right,
    Down,
    Left,
}
