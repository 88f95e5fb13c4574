namespace Engine;

/// <summary>What a named style mark such as `&lt;style=gold&gt;` changes; the rest stays as it is around it.</summary>
public sealed record TextMark
{
    public Color? color;
    public float scale = 1;
    public bool bold;
}
