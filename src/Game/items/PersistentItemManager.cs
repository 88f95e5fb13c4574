/// <summary>What the account has of each item, as the server counts it.</summary>
public sealed class PersistentItemManager : Singleton<PersistentItemManager>
{
    /// <summary>Whoever asks the server for items takes it first: an answer must not undo what was confirmed after the question.</summary>
    public static long CaptureInventoryRequestStartGeneration() => 0;

    /// <param name="accountGeneration">Of the account that asked, as its id.</param>
    public void ApplyInventoryResponse(InventoryResponse? response, long requestStartGeneration, int accountGeneration, string? accountUid) { }
}
