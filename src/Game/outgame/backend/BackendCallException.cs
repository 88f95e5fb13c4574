namespace OutGame.Backend;

/// <summary>There is no answer that could be used, or the call was stopped before it was sent.</summary>
/// <param name="httpStatus">0 when nothing came back.</param>
public sealed class BackendCallException(string endpointName, long httpStatus, string message, Exception? inner = null) : Exception(message, inner)
{
    public string EndpointName => endpointName;
    public long HttpStatus => httpStatus;
}
