/// <summary>The server's clock in a quick demo: what takes a minute of play must take a minute there too.</summary>
sealed class QuickTime : TimeProvider
{
    /// <summary>How many times as fast. The demo itself may be slower.</summary>
    public const double Speed = 10;

    readonly DateTimeOffset _begin = System.GetUtcNow();

    public override DateTimeOffset GetUtcNow() => _begin + (System.GetUtcNow() - _begin) * Speed;
}
