/// <summary>Several merges at once.</summary>
public sealed class EquipmentMergeBatchRequest
{
    public List<EquipmentMergeBatchEntry> merges = [];
    public string idempotencyKey = "";
}

/// <summary>
/// Names no piece that stays, unlike EquipmentMergeRequest, and has no key, since one key covers
/// the whole batch.
/// </summary>
public sealed class EquipmentMergeBatchEntry
{
    public List<string> instanceIdsToRemove = [];
    public int newItemId;
    public int currentRarity;
}
