using Engine;

/// <summary>
/// Sets the campaign to the numbers of cleared stages that testers need most. The progress page has all numbers.
/// </summary>
public static class CampaignSection
{
    /// <summary>After 49 stages only the last one is left.</summary>
    static readonly IReadOnlyList<int> _cleared = [9, 12, 49, 50];

    public static void Write(CheatPanel panel)
    {
        panel.Title("cheat.campaign");
        panel.Note("cheat.campaign.about");
        panel.Across(_cleared.Count);
        foreach (int stages in _cleared)
            if (panel.Button("cheat.campaign.cleared", stages))
                CampaignCheat.Instance.ApplyNormalModeProgressThroughStageCheat(stages).Watch("setting the campaign");
        panel.Across(1);
        if (panel.Button("cheat.campaign.other"))
            CheatManager.Instance.SetActiveCategory(CheatCategory.Progress);
    }
}
