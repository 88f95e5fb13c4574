/// <summary>Chocolates that must be eaten in time.</summary>
public sealed class TimedChocolateBatch
{
    public string batchId = "";
    public int count;

    /// <summary>In milliseconds since 1970, on the server's clock.</summary>
    public long expiresAtMs;
}
