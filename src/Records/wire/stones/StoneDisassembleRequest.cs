/// <summary>Takes a stone apart into shards.</summary>
public sealed class StoneDisassembleRequest
{
    public string instanceId = "";
    public string idempotencyKey = "";
}
