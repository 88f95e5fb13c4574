/// <summary>One extra quality of an item.</summary>
public sealed class AffixSave
{
    public string? id;
    public float value;
}
