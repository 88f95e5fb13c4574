/// <summary>A provider's user who already belongs to another account.</summary>
public sealed class AuthResolveLinkConflictRequest
{
    public string attemptedProvider = "";
    public string conflictingProviderUserId = "";
}

/// <summary>Whether that link could be resolved.</summary>
public sealed class AuthResolveLinkConflictResponse
{
    public bool ok;
}
