using Engine;
using OutGame.Backend;

/// <summary>Puts stages behind the player, on the server too.</summary>
public static class CampaignSection
{
    static readonly IReadOnlyList<int> _cleared = [9, 12, 50];

    public static void Write(CheatPanel panel)
    {
        panel.Title("cheat.campaign");
        panel.Note("cheat.campaign.about");
        panel.Across(_cleared.Count);
        foreach (int stages in _cleared)
            if (panel.Button("cheat.campaign.cleared", stages))
            {
                panel.Close();
                Clear(stages).Watch("clearing stages");
            }
    }

    static async Task Clear(int stages)
    {
        if (await BackendClients.Save.SetHighestNormalStageClearedForDevCheatAsync(stages - 1, CancellationToken.None) is not { ok: true } answer) return;
        CampaignProgressService.ApplyAuthoritativeProgress(answer.campaignProgress, saveImmediately: true);
        CampaignProgressService.ApplyConfirmedHighestNormalStageCleared(answer.highestNormalStageCleared);
    }
}
