/// <summary>Makes a better piece of equipment out of several.</summary>
public sealed class EquipmentMergeRequest
{
    /// <summary>The one that stays and gets better.</summary>
    public string baseInstanceId = "";
    public List<string> instanceIdsToRemove = [];
    public int newItemId;
    public int currentRarity;
    public string idempotencyKey = "";

    /// <summary>The server takes the price too.</summary>
    public bool settleCostOnServer;
}
