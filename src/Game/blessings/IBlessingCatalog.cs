/// <summary>What the item catalog says of blessings.</summary>
public interface IBlessingCatalog
{
    /// <summary>Blessings that need no unlocking: those of the first tier.</summary>
    IReadOnlyList<int> InitialItemIds { get; }
}
