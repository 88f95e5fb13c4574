namespace OutGame.Backend;

/// <summary>No usable answer came back, or the call was stopped before it was sent.</summary>
/// <param name="httpStatus">0 when nothing came back.</param>
public sealed class BackendCallException(string endpointName, long httpStatus, string message, Exception? inner = null)
    : Exception(message, inner)
{
    public string EndpointName => endpointName;
    public long HttpStatus => httpStatus;

    /// <summary>
    /// False also when something came back that our server never writes: the login page of a train's network, or the
    /// page of a proxy that found no server.
    /// </summary>
    public bool IsAnswered { get; init; } = httpStatus != 0;
}
