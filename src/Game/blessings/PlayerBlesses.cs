using Engine;

/// <summary>The blessings of a hero.</summary>
public partial class PlayerBlesses : Component
{
    public bool HasBless(ItemIDType artifactID) => false;
}
