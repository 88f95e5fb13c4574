/// <summary>The account's keys after a special mode was paid or refunded.</summary>
public sealed class EventAttemptKeyBalancesDto
{
    public int goldenKey;
    public int dimensionKey;
    public int rootKey;
}
