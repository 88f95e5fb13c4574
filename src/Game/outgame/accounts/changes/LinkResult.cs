namespace OutGame.Auth;

public enum LinkOutcome
{
    Success = 0,
    Canceled = 1,
    Conflict = 2,
    Failed = 3,
    AlreadyInFlight = 4,
    Timeout = 5,
}

/// <summary>How a try to link a login has ended.</summary>
public sealed class LinkResult
{
    public LinkOutcome Outcome { get; init; }
    public AuthProviderType Target { get; init; }

    /// <summary>For the log; null when there is nothing to tell.</summary>
    public string? ErrorMessage { get; init; }
}

public enum UnlinkOutcome
{
    Success = 0,
    NotLinked = 1,
    Failed = 2,
}

/// <summary>How a try to take a login from an account has ended.</summary>
public sealed class UnlinkResult
{
    public UnlinkOutcome Outcome { get; init; }
    public AuthProviderType Target { get; init; }

    /// <summary>The account has no login left, so it can only be opened on devices that have its key.</summary>
    public bool SessionOnly { get; init; }

    public IReadOnlyList<string> RemainingProviderIds { get; init; } = [];

    /// <inheritdoc cref="LinkResult.ErrorMessage"/>
    public string? ErrorMessage { get; init; }
}
