namespace Server;

/// <summary>Which stage of the campaign must be cleared first.</summary>
public sealed class ModeUnlock
{
    public string campaignChapterId = "";

    /// <summary>Counted from 1.</summary>
    public int requiredNormalStageNumber = 1;

    internal bool IsMet(Account account) =>
        account.IsDeveloper || Campaign.HighestNormal(account, campaignChapterId) + 1 >= requiredNormalStageNumber;
}
