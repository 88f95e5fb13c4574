/// <summary>How every function of the server answers.</summary>
public sealed class BackendEnvelope<T>
    where T : class
{
    public bool ok;
    public T? data;
    public BackendErrorBody? error;
}

public sealed class BackendErrorBody
{
    public string? code;
    public string? message;
    public BackendErrorDetails? details;
}

public sealed class BackendErrorDetails
{
    /// <summary>Tells more precisely what went wrong than the code of the error itself.</summary>
    public string? code;
}
