using Engine;

/// <summary>A list over the map with all open stages of a chapter.</summary>
public sealed class StageListPanel : Component
{
    public required Rows stages;

    readonly List<(CampaignDifficulty Difficulty, int Stage)> _shown = [];

    public event Action<CampaignDifficulty, int>? Chosen;

    public bool IsShown => Object.IsOn;

    /// <summary>Shows the stages around the chosen one, to which keys go first.</summary>
    public void Open(StageChoice of)
    {
        Object.IsOn = true;
        Refresh(of);
        int chosen = _shown.IndexOf((of.Difficulty, of.Stage));
        stages.GoTo(Math.Max(0, chosen));
        if (stages.CellOf(chosen)?.GetInChildren<CampaignStageListRowUI>() is { } row)
            KeyCursor.Instance.Offer(row.button);
    }

    /// <summary>Shows the stages of another chapter, beginning with the first one.</summary>
    public void Turn(StageChoice of)
    {
        Refresh(of);
        stages.GoTo(0);
    }

    public void Hide() => Object.IsOn = false;

    /// <summary>Shows what has changed, if the list is open. It stays where the player has scrolled to.</summary>
    public void Refresh(StageChoice of)
    {
        if (!IsShown)
            return;
        _shown.Clear();
        foreach (CampaignDifficulty difficulty in new[] { CampaignDifficulty.Normal, CampaignDifficulty.Hard })
            for (int stage = 0; stage < of.CountOpen(difficulty); stage++)
                _shown.Add((difficulty, stage));
        stages.Show(_shown, (CampaignStageListRowUI row, (CampaignDifficulty Difficulty, int Stage) at) =>
            row.Show(of, at.Difficulty, at.Stage, () => Chosen?.Invoke(at.Difficulty, at.Stage))
        );
    }
}
