/// <summary>The members' mail of the day, sent if it hadn't been.</summary>
public sealed class MembershipEnsureDailyMailResponse
{
    public bool ok;
    public List<string> createdMailIds = [];
    public List<string> addedMailIds = [];
}
