/// <summary>
/// What the gate's own screen offers. Once the player has cleared ten stages, he may go back to old ones. From then on
/// he has the map for that, so this screen lets him do it only while the map can't be opened.
/// </summary>
static class GateChoice
{
    /// <summary>The first stage that isn't cleared; once all are, the last one.</summary>
    public static int Next => Math.Max(0, StageManager.Instance.NormalStages.LastSelectable);

    public static bool MayGoBack =>
        ClearedStages.Now.CountIn(CampaignProgressService.Chapter1Id)
        > CampaignProgressService.StageSelectionUnlockHighestIndex;

    /// <summary>Below 1 for a stage that lies so far back that it pays less.</summary>
    public static float ScaleOf(int stage) => MayGoBack && stage >= 0 ? OldStages.ScaleAtGate(stage, Next) : 1;
}
