/// <summary>What the item catalog says of blessings.</summary>
public interface IBlessingCatalog
{
    /// <summary>Blessings that need no unlocking: those without a tier and those of the first.</summary>
    IReadOnlyList<int> InitialItemIds { get; }
}
