/// <summary>Whether an account holds anything worth coming back to.</summary>
public sealed class RestorableAccountSummaryResponse
{
    public bool ok;
    public bool hasLinkedAuth;
    public bool hasSaveState;
    public bool hasRestorableState;
    public bool hasAnyAuthorityData;

    /// <summary>Names what was found.</summary>
    public List<string> authoritySignals = [];

    /// <summary>The end of its id: enough to know it by, and of no use to others.</summary>
    public string uidSuffix = "";
}
