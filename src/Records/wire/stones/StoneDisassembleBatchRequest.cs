/// <summary>Takes all stones of some rarities apart.</summary>
public sealed class StoneDisassembleBatchRequest
{
    public List<int> rarities = [];
    public string idempotencyKey = "";
}
