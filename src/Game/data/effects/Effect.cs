/// <summary>A visual effect. Its number is one of the enumeration that belongs to its catalog.</summary>
public sealed class Effect
{
    public required int effectID;
    public required string effectPrefab;
}
