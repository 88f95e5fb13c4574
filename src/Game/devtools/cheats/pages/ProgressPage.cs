/*
 * Picks a stage number and applies it as the account's progress through CampaignCheat. The number
 * is chosen by stepping or from a fold-out list, and nothing is changed until the apply button
 * starts the asynchronous work. Only the chosen number and the state of the list are kept between
 * passes.
 */
using Engine;

/// <summary>Sets how far the account has come in the first chapter, and opens the special modes.</summary>
public sealed class ProgressPage : CheatPage
{
    const int StagesInARow = 5;

    int _stage = 1;
    bool _isListOpen;

    public override CheatCategory Category => CheatCategory.Progress;

    /// <summary>
    /// Only the list is folded up; the chosen stage survives a new load.
    /// </summary>
    public override void Load() => _isListOpen = false;

    public override void Write(CheatPanel panel)
    {
        int most = CampaignCheat.GetNormalProgressCheatCap();
        panel.Title("cheat.progress");
        panel.Note("cheat.progress.about");
        panel.Line("cheat.progress.chosen", _stage, most);
        panel.Across(2);
        // Both steps stay between 1 and the cap: with a cap of 20, "more" at 20 leaves 20, and
        // "less" at 1 leaves 1.
        if (panel.Button("cheat.progress.less"))
            _stage = Math.Max(1, _stage - 1);
        if (panel.Button("cheat.progress.more"))
            _stage = Math.Min(most, _stage + 1);
        panel.Across(1);
        if (panel.Button(_isListOpen ? "cheat.progress.list.close" : "cheat.progress.list.open"))
            _isListOpen = !_isListOpen;
        if (_isListOpen)
            WriteList(panel, most);
        panel.Across(1);
        if (panel.Button(CampaignCheat.Instance.IsUnderWay ? "cheat.progress.applying" : "cheat.progress.apply"))
            CampaignCheat.Instance.ApplyNormalModeProgressThroughStageCheat(_stage).Watch("setting the campaign");
        panel.Title("cheat.event_modes");
        if (panel.Button("cheat.event_modes.unlock"))
            LocalUnlocks.UnlockEventModes();
        panel.Line("cheat.progress.now", ModeUnlocks.Cleared);
    }

    void WriteList(CheatPanel panel, int most)
    {
        panel.Across(StagesInARow);
        // A press doesn't end the loop, so the list is still drawn whole in this pass and is gone
        // in the next.
        for (int stage = 1; stage <= most; stage++)
            if (panel.Button("cheat.name", stage))
            {
                _stage = stage;
                _isListOpen = false;
            }
    }
}
