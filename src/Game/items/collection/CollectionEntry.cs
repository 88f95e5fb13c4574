/// <summary>A thing in the bag of the account, and how many of it there are.</summary>
/// <param name="batch">Only for chocolates that expire. Each batch lies by itself.</param>
public sealed class CollectionEntry(Item item, int count, TimedChocolateBatch? batch = null)
{
    public Item Item => item;
    public ItemIDType Id => (ItemIDType)item.itemID;
    public int Count { get; set; } = count;
    public TimedChocolateBatch? Batch => batch;
    public string? TimedBatchId => batch?.batchId;

    public bool IsSameAs(CollectionEntry? other) =>
        other is not null && (other.Id, other.TimedBatchId) == (Id, TimedBatchId);
}
