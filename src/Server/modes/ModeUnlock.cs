namespace Server;

/// <summary>The stage of the campaign that unlocks a mode.</summary>
public sealed class ModeUnlock
{
    public string campaignChapterId = "";

    /// <summary>Counted from 1.</summary>
    public int requiredNormalStageNumber = 1;

    internal bool IsMet(Account account) =>
        account.IsDeveloper || Campaign.HighestNormal(account, campaignChapterId) + 1 >= requiredNormalStageNumber;
}
