/// <summary>Eats chocolates, or throws them away.</summary>
public sealed class ChocolateUseRequest
{
    public int count;

    /// <summary>"batch" for those named below, "auto" for any, "discard" to throw them away.</summary>
    public string mode = "";

    /// <summary>Timed ones; empty when none are named.</summary>
    public string batchId = "";
    public string idempotencyKey = "";
}

public sealed class ChocolateUseResponse
{
    public bool ok;

    /// <summary>How many chocolates the player still has that keep for ever.</summary>
    public int normalChocolateCount;

    /// <summary>In milliseconds since 1970.</summary>
    public long serverNowMs;
    public List<TimedChocolateBatch> timedChocolateBatches = [];
    public WalletSatietyResponse? satietyState;
}
