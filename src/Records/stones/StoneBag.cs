/// <summary>How many stones an account can have, and what is left of one that is broken up.</summary>
[Folder("stones/bag")]
public sealed class StoneBag : ContentRecord, IChecked
{
    public const string ResourceName = "bag";

    /// <summary>How many stones an account can have, including those that are worn.</summary>
    public required int room;

    /// <summary>What a broken stone of each rarity leaves.</summary>
    public required int[] shards;

    public int ShardsOf(ItemRarity rarity) => shards.ElementAtOrDefault((int)rarity);

    public void Check(ContentCheck check)
    {
        check.That(room > 0, room);
        if (shards.Length != StoneSettings.RarityCount || shards.Any(static count => count < 0))
            check.Mistake("needs a count for each rarity", nameof(shards));
    }
}
