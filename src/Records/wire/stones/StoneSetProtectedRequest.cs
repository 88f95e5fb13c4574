/// <summary>Keeps a stone from being taken apart, or no longer.</summary>
public sealed class StoneSetProtectedRequest
{
    public string instanceId = "";
    public bool isProtected;
    public string idempotencyKey = "";
}
