namespace Server;

/// <summary>
/// For how long a host has run. Unlike its clock, that can't be set back. It says nothing to other hosts, nor after a
/// restart.
/// </summary>
public sealed class HostTime
{
    static readonly string _thisHost = $"{Guid.NewGuid():N}";

    /// <summary>Empty if it wasn't noted.</summary>
    public string host = "";
    public long milliseconds;

    internal static HostTime Now(TimeProvider clock) =>
        new() { host = _thisHost, milliseconds = (long)clock.GetElapsedTime(0).TotalMilliseconds };
}
