using Engine;

/// <summary>The numbers of cleared stages that are wanted most. The page for progress has all of them.</summary>
public static class CampaignSection
{
    /// <summary>With 49 the last stage comes next.</summary>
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
