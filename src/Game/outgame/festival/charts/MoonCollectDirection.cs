/// <summary>A lane, and the way to strike along it. The opposite one is two further on.</summary>
public enum MoonCollectDirection
{
    Up,
    Right,
    Down,
    Left,
}
