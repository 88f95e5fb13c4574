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
    /// <summary>Finer than the other one.</summary>
    public string? code;
}
