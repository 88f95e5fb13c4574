/// <summary>Whether a blessing may be offered in a run.</summary>
public sealed class BlessSetUnlockRequest
{
    public int blessItemId;
    public bool unlocked;
    public string idempotencyKey = "";
}
