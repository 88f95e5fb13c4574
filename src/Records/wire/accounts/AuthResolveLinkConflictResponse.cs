/// <summary>Whether that link could be resolved.</summary>
public sealed class AuthResolveLinkConflictResponse
{
    public bool ok;
}
